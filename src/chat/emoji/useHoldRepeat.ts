import { useCallback, useEffect, useRef } from 'react'
import { useLatest } from '@/ui/useLatest'

const HOLD_MS = 350
const REPEAT_MS = 90

/** For a button that goes on while it is held, as the delete key of a keyboard does. */
export function useHoldRepeat(action: () => void) {
  const act = useLatest(action)
  const timer = useRef<ReturnType<typeof setInterval>>(undefined)
  const stop = useCallback(() => clearInterval(timer.current), [])
  const start = useCallback(() => {
    stop()
    act()
    timer.current = setInterval(act, REPEAT_MS)
  }, [act, stop])
  useEffect(() => stop, [stop])
  return { delayLongPress: HOLD_MS, onLongPress: start, onPressOut: stop }
}
