import { useEffect, useMemo, useRef, useState } from 'react'
import { highlightDelay } from '@/chat/chatMotionRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { duration, reduceMotionNow } from '@/ui/motion/motion'
import type { Frame, PlayedOnce } from '@/ui/motion/playedOnceTypes'

/** Sooner than this a message that is being sent looks sent: most are, and would only flicker. */
const SLOW_SEND_MS = 400

const SHAKE = [
  { x: -6, ms: 50 },
  { x: 6, ms: 60 },
  { x: -3, ms: 60 },
  { x: 0, ms: 70 },
] as const

/** True once a send takes noticeably long. */
export function useSlowSend(sending: boolean): boolean {
  const [slow, setSlow] = useState(false)
  useEffect(() => {
    if (!sending) return
    const timer = setTimeout(() => setSlow(true), SLOW_SEND_MS)
    return () => {
      clearTimeout(timer)
      setSlow(false)
    }
  }, [sending])
  return sending && slow
}

/** Shakes at each new failure; one that the row came with is none. */
export function useFailureShake(failed: boolean): { x: number; ms: number } | null {
  const before = useRef(failed)
  const [step, setStep] = useState<number | null>(null)

  useEffect(() => {
    if (failed && !before.current) setStep(0)
    before.current = failed
  }, [failed])
  useEffect(() => {
    if (step === null) return
    const next = step + 1 < SHAKE.length ? step + 1 : null
    const timer = setTimeout(() => setStep(next), SHAKE[step]?.ms)
    return () => clearTimeout(timer)
  }, [step])
  return step === null ? null : (SHAKE[step] ?? null)
}

const LIT_MS = duration.highlightIn + duration.highlightHold + duration.highlightOut

const LIGHT: Frame[] = [
  { at: 0, opacity: 0, easing: 'ease-out' },
  { at: duration.highlightIn / LIT_MS, opacity: 1 },
  { at: 1 - duration.highlightOut / LIT_MS, opacity: 1, easing: 'ease-in-out' },
  { at: 1, opacity: 0 },
]
const POP_MS = 480
/** Grows for 120 ms, and springs back. */
const POP: Frame[] = [
  { at: 0, scale: 1, easing: 'ease-out' },
  { at: 0.25, scale: 1.04, easing: 'ease-in-out' },
  { at: 0.62, scale: 0.993, easing: 'ease-in-out' },
  { at: 1, scale: 1 },
]

interface JumpFlash {
  light: PlayedOnce
  pop: PlayedOnce | null
}

/** Flashes a row that was jumped to, once the list has come to rest at it. */
export function useJumpFlash(jumpedAt: number): JumpFlash | null {
  return useMemo(() => {
    const delay = jumpedAt ? highlightDelay(monotonicNow() - jumpedAt) : null
    if (delay === null) return null
    return {
      light: { frames: LIGHT, delay, duration: LIT_MS },
      pop: reduceMotionNow() ? null : { frames: POP, delay, duration: POP_MS },
    }
  }, [jumpedAt])
}
