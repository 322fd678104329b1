import { useCallback } from 'react'
import { leaveScreen } from './leaveScreen'
import { useInFront } from './useInFront'

/** Leaves this screen, but no other one: a late answer may find the user gone, or further on. */
export function useLeaveScreen(): () => void {
  const isInFront = useInFront()
  return useCallback(() => {
    if (isInFront()) leaveScreen()
  }, [isInFront])
}
