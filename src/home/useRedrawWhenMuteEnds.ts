import { useEffect, useReducer } from 'react'
import type { Mute } from '@/core/protocol'
import { muteEndMs } from '@/messaging/muteRules'

const AFTER_END_MS = 50
/** A longer wait would end at once. */
const TIMER_MAX_MS = 2 ** 31 - 1

/** For a timer that ends just after a mute. */
export const msBeyond = (end: number): number =>
  Math.min(Math.max(0, end - Date.now()) + AFTER_END_MS, TIMER_MAX_MS)

export function useRedrawWhenMuteEnds(mutedUntil: Mute): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const end = muteEndMs(mutedUntil)
  useEffect(() => {
    if (end <= Date.now() || end === Infinity) return
    const timer = setTimeout(redraw, msBeyond(end))
    return () => clearTimeout(timer)
  }, [end])
}
