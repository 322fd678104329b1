import { useCallback, useLayoutEffect, useRef } from 'react'

/** One lasting function that calls the latest one given, for animations' ends and subscriptions. */
export function useLatest<Args extends unknown[], Result>(
  fn: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(fn)
  useLayoutEffect(() => {
    latest.current = fn
  })
  return useCallback((...args: Args) => latest.current(...args), [])
}
