import { useCallback, useLayoutEffect, useRef } from 'react'
import { useIsFocused } from 'expo-router'
import { leaveScreen } from './leaveScreen'

/** Leaves this screen, but no other one: a late answer may find the user gone, or further on. */
export function useLeaveScreen(): () => void {
  const isFocused = useIsFocused()
  const isInFront = useRef(false)
  useLayoutEffect(() => {
    isInFront.current = isFocused
    return () => {
      isInFront.current = false
    }
  }, [isFocused])
  return useCallback(() => {
    if (isInFront.current) leaveScreen()
  }, [])
}
