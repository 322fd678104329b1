import { type Href, router } from 'expo-router'
import { useCallback, useMemo } from 'react'
import { sessionGuard } from '@/core/session/sessionGuard'
import { monotonicNow } from '@/platform/device/monotonic'
import { makeOpenGates } from './openGateRules'
import { useInFront } from './useInFront'

/** A slow way to a screen. `stillHere` tells whether it may still open it, or show a toast. */
type OpenTask = (stillHere: () => boolean) => Promise<void>

interface ScreenGates {
  mayOpen: () => boolean
  run: (task: OpenTask) => Promise<void>
}

/** For a screen that opens others: whatever is tapped twice, or while something else opens, opens once. */
export function useOpenGates(): ScreenGates {
  const isInFront = useInFront()
  return useMemo(() => {
    const gates = makeOpenGates()
    return {
      mayOpen: () => gates.mayOpen(monotonicNow()),
      run: (task) => {
        const isCurrent = sessionGuard()
        return gates.run(monotonicNow(), () => task(() => isInFront() && isCurrent()))
      },
    }
  }, [isInFront])
}

export const useOpenGate = (): ScreenGates['mayOpen'] => useOpenGates().mayOpen

/** Opens a screen from a press; pressed twice, it opens once. */
export function useOpenScreen(): (screen: Href) => void {
  const mayOpen = useOpenGate()
  return useCallback(
    (screen) => {
      if (mayOpen()) router.push(screen)
    },
    [mayOpen],
  )
}
