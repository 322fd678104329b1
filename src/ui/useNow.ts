import { useEffect, useState } from 'react'

/** What a clock says, in ms, read anew at each interval; whoever uses it is drawn again with it. */
export function useNow(clock: () => number, intervalMs = 1000): number {
  const [now, setNow] = useState(clock)
  useEffect(() => {
    const timer = setInterval(() => setNow(clock()), intervalMs)
    return () => clearInterval(timer)
  }, [clock, intervalMs])
  return now
}
