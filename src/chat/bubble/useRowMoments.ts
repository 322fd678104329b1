import { useEffect, useRef, useState } from 'react'
import { highlightDelay } from '@/chat/chatMotionRules'
import { duration } from '@/ui/motion'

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

const POP_MS = 120

export interface JumpFlash {
  lit: boolean
  grown: boolean
}

/** Flashes a row that was jumped to, once the list has come to rest at it. */
export function useJumpFlash(jumpedAt: number): JumpFlash | null {
  const [flash, setFlash] = useState<JumpFlash | null>(null)
  useEffect(() => {
    const delay = jumpedAt ? highlightDelay(Date.now() - jumpedAt) : null
    if (delay === null) return
    // Drawn unlit first, or there would be nothing to fade from.
    setFlash({ lit: false, grown: false })
    const start = Math.max(delay, 20)
    const dark = start + duration.highlightIn + duration.highlightHold
    const timers = [
      setTimeout(() => setFlash({ lit: true, grown: true }), start),
      setTimeout(() => setFlash({ lit: true, grown: false }), start + POP_MS),
      setTimeout(() => setFlash({ lit: false, grown: false }), dark),
      setTimeout(() => setFlash(null), dark + duration.highlightOut),
    ]
    return () => {
      timers.forEach(clearTimeout)
      setFlash(null)
    }
  }, [jumpedAt])
  return flash
}
