import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'
import { backKey } from '@/platform/backKey'
import { useLatest } from '@/ui/usePresence'

/** While `on`, the back key ends what is open here and not the screen. */
export function useBackWhile(on: boolean, end: () => void): void {
  const latest = useLatest(end)
  useFocusEffect(
    useCallback(() => {
      if (!on) return
      return backKey.listen(() => {
        latest()
        return true
      })
    }, [on, latest]),
  )
}
