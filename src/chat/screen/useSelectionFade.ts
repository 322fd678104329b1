import { useEffect } from 'react'
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion'

const FADE = { duration: 200, easing: easing.inOut }

/** `progress` is 0 for the header and 1 for the selection bar. */
export type SelectionFade = ReturnType<typeof useSelectionFade>

/** The change between a screen's header and the bar of its selection. */
export function useSelectionFade(active: boolean) {
  const progress = useSharedValue(active ? 1 : 0)
  useEffect(() => {
    progress.set(withTiming(active ? 1 : 0, FADE))
  }, [active, progress])
  const headerStyle = useAnimatedStyle(() => ({ opacity: 1 - progress.get() }))
  return { progress, headerStyle }
}
