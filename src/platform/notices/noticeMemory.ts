import { files } from '@/platform/storage/files'

const FILE = 'tavik-notices.json'

/** What a notice needs to know while the app itself is closed. */
export interface NoticeMemory {
  callSounds: boolean
  ringVibrate: boolean
  messageSound: boolean
  messageVibrate: boolean
  /** The account in front; 0 when there is none. */
  userId: number
  /** Accounts whose notices come to this phone. */
  registered: number[]
}

const EMPTY: NoticeMemory = {
  callSounds: true,
  ringVibrate: true,
  messageSound: true,
  messageVibrate: true,
  userId: 0,
  registered: [],
}

let memory: NoticeMemory | null = null

export function noticeMemory(): NoticeMemory {
  if (memory) return memory
  try {
    memory = { ...EMPTY, ...(JSON.parse(files.read(FILE) || '{}') as Partial<NoticeMemory>) }
  } catch {
    memory = EMPTY
  }
  return memory
}

export function remember(patch: Partial<NoticeMemory>): void {
  memory = { ...noticeMemory(), ...patch }
  files.write(FILE, JSON.stringify(memory))
}
