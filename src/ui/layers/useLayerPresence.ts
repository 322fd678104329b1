import { useIsFocused } from 'expo-router'
import { useEffect } from 'react'
import { usePresence } from '@/ui/motion/usePresence'
import { useLatest } from '@/ui/useLatest'

/**
 * Presence of a layer that its owner opens and closes. While another screen lies above the owner's, a call's
 * for one, the layer is away, and comes back with what the owner holds. Call `gone` at the end of the exit.
 */
export function useLayerPresence(open: boolean, onClosed?: () => void) {
  const visible = useIsFocused() && open
  const [present, gone] = usePresence(visible)
  const inUse = open || present
  const closed = useLatest(() => onClosed?.())
  useEffect(() => (inUse ? closed : undefined), [inUse, closed])
  return { visible, present, gone }
}
