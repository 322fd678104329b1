import { useIsFocused } from 'expo-router'
import { useCallback, useLayoutEffect, useRef } from 'react'

/** Tells whether this screen is the one on top: a late answer may find the user gone, or further on. */
export function useInFront(): () => boolean {
  const isFocused = useIsFocused()
  const isInFront = useRef(false)
  useLayoutEffect(() => {
    isInFront.current = isFocused
    return () => {
      isInFront.current = false
    }
  }, [isFocused])
  return useCallback(() => isInFront.current, [])
}
