import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'
import { backKey } from '@/platform/backKey'

/** The back key does this, and no more, while it is there to be done and its screen in front. `act` must last. */
export function useBackWhile(active: boolean, act: () => void): void {
  useFocusEffect(
    useCallback(() => {
      if (!active) return
      return backKey.listen(() => {
        act()
        return true
      })
    }, [active, act]),
  )
}
