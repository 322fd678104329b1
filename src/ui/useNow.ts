import { useEffect, useState } from 'react'

/**
 * What a clock says, in ms, read anew at each interval; whoever uses it is drawn again with it. Without an interval
 * it stands still.
 */
export function useNow(clock: () => number, intervalMs: number | null = 1000): number {
  const [now, setNow] = useState(clock)
  useEffect(() => {
    if (intervalMs === null) return
    const read = () => setNow(clock())
    read()
    const timer = setInterval(read, intervalMs)
    return () => clearInterval(timer)
  }, [clock, intervalMs])
  return now
}
