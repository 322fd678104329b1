import { useCallback, useEffect, useState } from 'react'
import { secondsLeft } from './signInRules'

const msOf = (seconds: unknown): number => Math.max(0, Math.round(Number(seconds) || 0)) * 1000

/** Whole seconds that tick down to 0. */
export function useCountdown(from: unknown = 0): {
  wait: number
  start: (seconds: unknown) => void
  stop: () => void
} {
  const [now, setNow] = useState(Date.now)
  const [end, setEnd] = useState(() => now + msOf(from))

  const start = useCallback((seconds: unknown) => {
    const present = Date.now()
    setNow(present)
    setEnd(present + msOf(seconds))
  }, [])
  const stop = useCallback(() => setEnd(0), [])

  useEffect(() => {
    let before = Date.now()
    if (end <= before) return
    const timer = setInterval(() => {
      const present = Date.now()
      // A fast clock that is put right must not make the wait hours long.
      if (present < before) setEnd(end - before + present)
      before = present
      setNow(present)
      if (present >= end) clearInterval(timer)
    }, 1000)
    return () => clearInterval(timer)
  }, [end])

  return { wait: secondsLeft(end, now), start, stop }
}
