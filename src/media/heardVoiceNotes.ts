import { create } from 'zustand'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { addPlayed, parsePlayed } from './heardRules'

const FILE = 'tavik-voice-played.json'

interface VoicePlayed {
  /** Oldest first. */
  order: number[]
  ids: Record<number, true>
  has(id: number): boolean
  mark(id: number): void
}

const idsOf = (order: number[]) => Object.fromEntries(order.map((id) => [id, true])) as Record<number, true>

function stored() {
  const order = parsePlayed(files.read(FILE))
  return { order, ids: idsOf(order) }
}

/** Voice notes of channels that were played on this device; the service keeps no mark of them. */
export const useVoicePlayed = create<VoicePlayed>()((set, get) => {
  return {
    ...stored(),
    has: (id) => id in get().ids,
    mark(id) {
      const { order, has } = get()
      if (has(id)) return
      const next = addPlayed(order, id)
      if (next === order) return
      set({ order: next, ids: idsOf(next) })
      files.write(FILE, JSON.stringify(next))
    },
  }
})

onOtherWrite(FILE, () => useVoicePlayed.setState(stored()))
