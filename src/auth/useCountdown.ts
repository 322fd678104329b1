import { useCallback, useEffect, useState } from 'react'
import { secondsLeft } from './signInRules'

/** Whole seconds that tick down to 0. */
export function useCountdown(): { wait: number; start: (seconds: unknown) => void; stop: () => void } {
  const [end, setEnd] = useState(0)
  const [now, setNow] = useState(0)

  const start = useCallback((seconds: unknown) => {
    const present = Date.now()
    setNow(present)
    setEnd(present + Math.max(0, Math.round(Number(seconds) || 0)) * 1000)
  }, [])
  const stop = useCallback(() => setEnd(0), [])

  useEffect(() => {
    if (end <= Date.now()) return
    const timer = setInterval(() => {
      const present = Date.now()
      setNow(present)
      if (present >= end) clearInterval(timer)
    }, 1000)
    return () => clearInterval(timer)
  }, [end])

  return { wait: secondsLeft(end, now), start, stop }
}
