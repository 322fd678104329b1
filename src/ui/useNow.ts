import { useEffect, useState } from 'react'

/**
 * What a clock says, in ms, read anew at each interval; whoever uses it is drawn again with it. Without an interval
 * it stands still.
 */
export function useNow(clock: () => number, intervalMs: number | null): number {
  const [now, setNow] = useState(clock)
  useEffect(() => {
    if (intervalMs === null) return
    // It may have stood still until now. What was read just now must not be drawn twice.
    setNow((held) => (clock() - held < intervalMs ? held : clock()))
    const timer = setInterval(() => setNow(clock()), intervalMs)
    return () => clearInterval(timer)
  }, [clock, intervalMs])
  return now
}
