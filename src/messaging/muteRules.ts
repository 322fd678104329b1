import type { Mute } from '@/core/protocol'
import { parseUtc } from '@/i18n/format'

/** Epoch ms; 0 for no mute, infinite for one without an end. */
export function muteEndMs(mute: Mute | undefined): number {
  return mute === 'forever' ? Infinity : (parseUtc(mute)?.getTime() ?? 0)
}

export function isMuted(mute: Mute | undefined, now = Date.now()): boolean {
  return muteEndMs(mute) > now
}
