import { useEffect, useReducer } from 'react'
import type { Mute } from '@/core/protocol'
import { muteEndMs } from '@/messaging/channels/channelRules'

const AFTER_END_MS = 50
/** A longer wait would end at once. */
const TIMER_MAX_MS = 2 ** 31 - 1

export function useRedrawWhenMuteEnds(mutedUntil: Mute): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const end = muteEndMs(mutedUntil)
  useEffect(() => {
    const left = end - Date.now()
    if (left <= 0 || end === Infinity) return
    const timer = setTimeout(redraw, Math.min(left + AFTER_END_MS, TIMER_MAX_MS))
    return () => clearTimeout(timer)
  }, [end])
}
