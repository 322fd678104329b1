import { type ReactNode, useEffect } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated'
import { entering } from '@/ui/motion/layoutMotion'
import type { TimedRun } from '@/ui/motion/layoutMotionTypes'
import { duration, easing } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { usePressScale } from '@/ui/motion/PressScale'
import { colors, whiteA } from '@/ui/theme'
import { callColors } from './callColors'

const CHANGE = { duration: duration.fast, easing: easing.outQuint } satisfies TimedRun
const zoomIn = entering({ scale: { from: 0, to: 1, run: CHANGE } })

/** At rest, active, in danger. */
const FILLS = [colors.bgTertiary, callColors.activeFill, callColors.dangerFill]

interface IconBtnProps {
  children: ReactNode
  /** A new one lets its icon zoom in. */
  iconKey: string
  label: string
  danger?: boolean
  active?: boolean
  onPress: () => void
}

export function IconBtn({ children, iconKey, label, danger = false, active = false, onPress }: IconBtnProps) {
  const { progress, style, onPressIn, onPressOut } = usePressScale({ scaleTo: 0.92 })
  const state = danger ? 2 : Number(active)
  const shown = useSharedValue(state)
  useEffect(() => {
    shown.set(withTiming(state, CHANGE))
  }, [state, shown])
  const fill = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(clamp(shown.get(), 0, 2), [0, 1, 2], FILLS),
  }))
  const shade = useAnimatedStyle(() => ({ opacity: clamp(progress.get(), 0, 1) }))
  return (
    <Pressable
      hitSlop={4}
      role="button"
      aria-label={label}
      onPressIn={onPressIn}
      onPressOut={onPressOut}
      onPress={onPress}
    >
      <Animated.View style={[styles.button, fill, style]}>
        <Animated.View style={[styles.shade, shade]} />
        <MotionScope>
          <Moving key={iconKey} entering={zoomIn}>
            <View>{children}</View>
          </Moving>
        </MotionScope>
      </Animated.View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { width: 36, height: 32, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  shade: { ...StyleSheet.absoluteFill, borderRadius: 11, backgroundColor: whiteA(0.09) },
})
