import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'

/** Acts once there is reason to, but not before this screen is in front. `act` must last. */
export function useWhenInFront(hasReason: boolean, act: () => void): void {
  useFocusEffect(
    useCallback(() => {
      if (hasReason) act()
    }, [hasReason, act]),
  )
}
