import { useEffect } from 'react'
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated'
import { easing, useReduceMotion } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'

interface PulseRingProps {
  size: number
  /** In ms, before the first pulse. */
  delay?: number
  color?: string
  period?: number
  /** The scale at which it has faded. */
  to?: number
  /** The opacity with which it starts. */
  from?: number
  filled?: boolean
  /** -1: for ever. */
  pulses?: number
  /** Laid over the circle's own shape. */
  style?: StyleProp<ViewStyle>
}

/** Widens and fades behind a face or a button, over and over. */
export function PulseRing({
  size,
  delay = 0,
  color = colors.accent,
  period = 2200,
  to = 1.9,
  from = 0.5,
  filled = false,
  pulses = -1,
  style,
}: PulseRingProps) {
  const isStill = useReduceMotion()
  const phase = useSharedValue(0)

  useEffect(() => {
    phase.set(0)
    if (isStill) return
    const pulse = withTiming(1, { duration: period, easing: easing.decel })
    phase.set(withDelay(delay, withRepeat(pulse, pulses)))
    return () => cancelAnimation(phase)
  }, [isStill, delay, period, pulses, phase])

  const widening = useAnimatedStyle(() => ({
    opacity: isStill ? 0 : from * (1 - phase.get()),
    transform: [{ scale: 1 + (to - 1) * phase.get() }],
  }))
  const circle = {
    width: size,
    height: size,
    marginTop: -size / 2,
    marginLeft: -size / 2,
    borderRadius: size / 2,
    ...(filled ? { backgroundColor: color } : { borderWidth: 2, borderColor: color }),
  }
  return <Animated.View pointerEvents="none" style={[styles.centred, circle, style, widening]} />
}

const styles = StyleSheet.create({
  centred: { position: 'absolute', top: '50%', left: '50%' },
})
