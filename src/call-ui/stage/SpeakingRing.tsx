/*
 * Fades an accent-coloured border in and out over a view as `on` changes, with one shared value
 * between 0 and 1 driving both opacity and scale.
 */
import { useEffect } from 'react'
import { StyleSheet } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'

const IN = { duration: 90, easing: easing.out }
const OUT = { duration: 280, easing: easing.decel }

interface SpeakingRingProps {
  on: boolean
  radius: number
  /** Around a face, it swells a little as it comes. */
  circle?: boolean
}

export function SpeakingRing({ on, radius, circle = false }: SpeakingRingProps) {
  // Starts at the end state, so a ring that mounts with `on` already true is there at once.
  const shown = useSharedValue(Number(on))
  useEffect(() => {
    shown.set(withTiming(Number(on), on ? IN : OUT))
  }, [on, shown])
  // At half way a circle has scale 0.97.
  const look = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ scale: circle ? 0.94 + 0.06 * shown.get() : 1 }],
  }))
  return <Animated.View pointerEvents="none" style={[styles.ring, { borderRadius: radius }, look]} />
}

const styles = StyleSheet.create({
  ring: { ...StyleSheet.absoluteFill, borderWidth: 3, borderColor: colors.accent },
})
