import { useCallback, useRef } from 'react'
import { useIsHere } from './useIsHere'

/**
 * For what a screen asks more than once. Each asking gives a test of whether its answer is still wanted: not
 * after a later one, nor once the screen has gone.
 */
export function useNewest(): () => () => boolean {
  const newest = useRef(0)
  const isHere = useIsHere()
  return useCallback(() => {
    const own = ++newest.current
    return () => isHere() && own === newest.current
  }, [isHere])
}
