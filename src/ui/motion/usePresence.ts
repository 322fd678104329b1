import { useCallback, useLayoutEffect, useRef, useState } from 'react'

/**
 * Keeps a component drawn until its exit has ended: `[present, finish]`. Call `finish` at the end of the
 * exit; shown again by then, the component stays.
 */
export function usePresence(current: boolean): [present: boolean, finish: () => void] {
  const [held, setHeld] = useState(current)
  if (current && !held) setHeld(true)

  const latest = useRef(current)
  useLayoutEffect(() => {
    latest.current = current
  })
  const finish = useCallback(() => {
    if (!latest.current) setHeld(false)
  }, [])
  return [current || held, finish]
}

/** The value last seen while `live`, so that content does not change while it leaves. */
export function useHeld<Value>(value: Value, live: boolean): Value {
  const held = useRef(value)
  useLayoutEffect(() => {
    if (live) held.current = value
  })
  return live ? value : held.current
}
