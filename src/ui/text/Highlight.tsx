import { useEffect } from 'react'
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'

interface HighlightProps {
  on: boolean
  color: string
  radius?: number
  style?: StyleProp<ViewStyle>
}

/** Tints its parent while a choice stands. */
export function Highlight({ on, color, radius = 0, style }: HighlightProps) {
  const shown = useSharedValue(Number(on))
  useEffect(() => {
    shown.set(withTiming(Number(on), { duration: on ? 120 : 220, easing: easing.outQuint }))
  }, [on, shown])
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }))
  const tint = { backgroundColor: color, borderRadius: radius }
  return <Animated.View style={[StyleSheet.absoluteFill, tint, style, fade]} pointerEvents="none" />
}
