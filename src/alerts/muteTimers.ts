import { useEffect, useReducer } from 'react'
import type { Mute } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { nextMuteEnd } from '@/messaging/muteRules'

const AFTER_END_MS = 50
/** A longer wait would end at once. */
const TIMER_MAX_MS = 2 ** 31 - 1

/** Acts just after `end`, when a mute is over; never for an infinite one. */
export function useWhenMuteEnds(end: number, act: () => void): void {
  useEffect(() => {
    if (end === Infinity) return
    const wait = Math.max(0, end - serviceNow()) + AFTER_END_MS
    const timer = setTimeout(act, Math.min(wait, TIMER_MAX_MS))
    return () => clearTimeout(timer)
  }, [end, act])
}

export function useRedrawWhenMuteEnds(mutedUntil: Mute): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useWhenMuteEnds(nextMuteEnd([{ mutedUntil }]), redraw)
}
