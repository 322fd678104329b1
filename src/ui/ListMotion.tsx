import { type ReactNode, useCallback, useEffect, useRef } from 'react'
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native'
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { Icon } from './Icon'
import { badgeChange } from './listMotionRules'
import { clamp, duration, easing, spring } from './motion'
import { colors } from './theme'
import { useHeld, usePresence } from './usePresence'

export { DANGER_RIPPLE, pressedBg, ROW_RIPPLE } from './rowFeedback'
export { useSelector } from './useSelector'

const start = (on: boolean) => (on ? 1 : 0)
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
  const size = useSharedValue(start(visible))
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

interface TurnProps {
  turned: boolean
  deg?: number
  ms?: number
  children: ReactNode
  style?: StyleProp<ViewStyle>
}

export function Turn({ turned, deg = 180, ms = 200, children, style }: TurnProps) {
  const turn = useSharedValue(start(turned))
  useEffect(() => {
    turn.set(withTiming(start(turned), { duration: ms, easing: easing.standard }))
  }, [turned, ms, turn])
  const rotation = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.get() * deg}deg` }] }))
  return <Animated.View style={[style, rotation]}>{children}</Animated.View>
}

/** The round mark of a chosen row; the row itself tells its state to screen readers. */
export function SelectCheck({ on, size = 24 }: { on: boolean; size?: number }) {
  const chosen = useSharedValue(start(on))
  useEffect(() => {
    chosen.set(on ? withSpring(1, spring.pop) : withTiming(0, HIDE))
  }, [on, chosen])

  const fill = useAnimatedStyle(() => ({
    opacity: clamp(1.6 * chosen.get(), 0, 1),
    transform: [{ scale: 0.55 + 0.45 * chosen.get() }],
  }))
  const mark = useAnimatedStyle(() => ({
    opacity: clamp(1.4 * chosen.get(), 0, 1),
    transform: [{ scale: Math.max(0, chosen.get()) }],
  }))
  const circle = { width: size, height: size, borderRadius: size / 2 }
  return (
    <View style={[styles.ring, circle]} aria-hidden importantForAccessibility="no-hide-descendants">
      <Animated.View style={[styles.disc, circle, fill]} />
      <Animated.View style={mark}>
        <Icon name="check" size={Math.round(0.58 * size)} color={colors.bgPrimary} strokeWidth={3} />
      </Animated.View>
    </View>
  )
}

interface HighlightProps {
  on: boolean
  color: string
  radius?: number
  style?: StyleProp<ViewStyle>
}

/** Tints its parent while a choice stands. */
export function Highlight({ on, color, radius = 0, style }: HighlightProps) {
  const shown = useSharedValue(start(on))
  useEffect(() => {
    shown.set(withTiming(start(on), { duration: on ? 120 : 220, easing: easing.outQuint }))
  }, [on, shown])
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }))
  const tint = { backgroundColor: color, borderRadius: radius }
  return <Animated.View style={[StyleSheet.absoluteFill, tint, style, fade]} pointerEvents="none" />
}

interface CrossFadeProps {
  showSecond: boolean
  first: ReactNode
  second: ReactNode
  size: number
  ms?: number
}

export function CrossFade({ showSecond, first, second, size, ms = duration.short }: CrossFadeProps) {
  const change = useSharedValue(start(showSecond))
  useEffect(() => {
    change.set(withTiming(start(showSecond), { duration: ms, easing: easing.outQuint }))
  }, [showSecond, ms, change])
  const leaving = useAnimatedStyle(() => ({
    opacity: 1 - change.get(),
    transform: [{ scale: 1 - 0.25 * change.get() }],
  }))
  const coming = useAnimatedStyle(() => ({
    opacity: change.get(),
    transform: [{ scale: 0.75 + 0.25 * change.get() }],
  }))
  return (
    <View style={{ width: size, height: size }}>
      <Animated.View style={[styles.centred, leaving]}>{first}</Animated.View>
      <Animated.View style={[styles.centred, coming]}>{second}</Animated.View>
    </View>
  )
}

/** For lines that say what went wrong. */
export function useShake() {
  const x = useSharedValue(0)
  const shake = useCallback(() => {
    x.set(
      withSequence(
        withTiming(-6, { duration: 50, easing: easing.out }),
        withTiming(6, { duration: 60, easing: easing.inOut }),
        withTiming(-3, { duration: 60, easing: easing.inOut }),
        withTiming(0, { duration: 70, easing: easing.out }),
      ),
    )
  }, [x])
  const style = useAnimatedStyle<TextStyle>(() => ({ transform: [{ translateX: x.get() }] }))
  return { style, shake }
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center', borderWidth: 2, borderColor: colors.border },
  // Over the ring's border, too.
  disc: { position: 'absolute', top: -2, left: -2, backgroundColor: colors.accent },
  centred: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
})
