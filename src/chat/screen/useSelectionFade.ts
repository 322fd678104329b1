import { useEffect } from 'react'
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'

const FADE = { duration: 200, easing: easing.inOut }

/** The change between a screen's header, at a `progress` of 0, and the bar of its selection, at 1. */
export function useSelectionFade(active: boolean) {
  const progress = useSharedValue(active ? 1 : 0)
  useEffect(() => {
    progress.set(withTiming(active ? 1 : 0, FADE))
  }, [active, progress])
  const headerStyle = useAnimatedStyle(() => ({ opacity: 1 - progress.get() }))
  return { progress, headerStyle }
}
