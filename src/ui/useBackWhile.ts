import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'
import { backKey } from '@/platform/screen/backKey'
import { useLatest } from '@/ui/useLatest'

/** The back key does this, and no more, while it is there to be done and its screen in front. */
export function useBackWhile(active: boolean, act: () => void): void {
  const latest = useLatest(act)
  useFocusEffect(
    useCallback(() => {
      if (!active) return
      return backKey.listen(() => {
        latest()
        return true
      })
    }, [active, latest]),
  )
}
