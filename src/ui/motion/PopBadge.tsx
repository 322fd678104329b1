import { type ReactNode, useEffect, useRef } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { badgeChange } from './listMotionRules'
import { duration, easing, spring } from './motion'
import { clamp } from './motionRules'
import { useHeld, usePresence } from './usePresence'

const HIDE = { duration: duration.fast, easing: easing.in }
const BUMP = { duration: 90, easing: easing.out }

interface PopBadgeProps {
  visible: boolean
  value: unknown
  /** The badge's face. */
  children: ReactNode
  style?: StyleProp<ViewStyle>
}

/** A count that pops in, bumps when it changes and pops out. */
export function PopBadge({ visible, value, children, style }: PopBadgeProps) {
  const [present, finish] = usePresence(visible)
  const face = useHeld(children, visible)
  const size = useSharedValue(Number(visible))
  const before = useRef({ visible, value })

  useEffect(() => {
    const change = badgeChange(before.current.visible, before.current.value, visible, value)
    before.current = { visible, value }
    if (change === 'appear') size.set(withSpring(1, spring.pop))
    if (change === 'bump') size.set(withSequence(withTiming(1.2, BUMP), withSpring(1, spring.pop)))
    if (change === 'hide') {
      size.set(
        withTiming(0, HIDE, (finished) => {
          if (finished) scheduleOnRN(finish)
        }),
      )
    }
  }, [visible, value, finish, size])

  const pop = useAnimatedStyle(() => ({
    opacity: clamp(2 * size.get(), 0, 1),
    transform: [{ scale: Math.max(0, size.get()) }],
  }))
  if (!present) return null
  return (
    <Animated.View style={[style, pop]} pointerEvents="none">
      {face}
    </Animated.View>
  )
}
