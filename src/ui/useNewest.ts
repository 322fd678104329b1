import { useCallback, useEffect, useRef } from 'react'

/**
 * For what a screen asks more than once. Each asking gives a test of whether its answer is still wanted: not
 * after a later one, nor once the screen has gone.
 */
export function useNewest(): () => () => boolean {
  const newest = useRef(0)
  const isHere = useRef(false)
  useEffect(() => {
    isHere.current = true
    return () => {
      isHere.current = false
    }
  }, [])
  return useCallback(() => {
    const own = ++newest.current
    return () => isHere.current && own === newest.current
  }, [])
}
