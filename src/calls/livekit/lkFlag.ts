import { hasLiveKit, prepareLiveKit } from '@/platform/calls/livekit'
import { files } from '@/platform/storage/files'
import { lkCapable, type LkPrefs, nextPoor, parseLkPrefs } from './lkRules'

const FILE = 'livekit.json'

let held: LkPrefs | null = null

const prefs = (): LkPrefs => (held ??= parseLkPrefs(files.read(FILE)))

function keep(next: LkPrefs): void {
  held = next
  files.write(FILE, JSON.stringify(next))
}

/** 1 when this device could hold its calls on a LiveKit server now. The service hears it with every signal. */
export function lkFlag(now = Date.now()): 0 | 1 {
  return lkCapable({ hasModule: hasLiveKit(), prefs: prefs(), now }) ? 1 : 0
}

let isReady = false

/** Once, and best before anybody speaks. */
export function readyLiveKit(): void {
  if (isReady || !lkFlag()) return
  isReady = true
  void prepareLiveKit().catch(() => (isReady = false))
}

/** LiveKit has failed here: it rests for a while. */
export const markLkPoor = (failedAt: number, connectedMs = 0): void =>
  keep(nextPoor(prefs(), failedAt, connectedMs))

export function markLkGood(): void {
  const { off, poorUntil, fails, lastFailAt } = prefs()
  if (poorUntil || fails || lastFailAt) keep({ off, poorUntil: 0, fails: 0, lastFailAt: 0 })
}
