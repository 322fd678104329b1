import { type ReactNode, useEffect } from 'react'
import { StyleSheet, Text } from 'react-native'
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import type { BubblePlace, Point } from '@/chat/bubbleTypes'
import { type OverlayControl, showOverlay } from '@/ui/layers/overlay'
import { curve, easing, reduceMotionNow, spring } from '@/ui/motion/motion'
import { useDrift } from './useDrift'

const FLIGHT_MS = 300
const FLIGHT = { duration: FLIGHT_MS, easing: Easing.linear }
const FLIGHT_EXIT_MS = 700
const BURST_EXIT_MS = 1200
/** A burst stands this long before it flies on. */
const BURST_STAY_MS = 220
const BURST_FADE = { duration: 170, easing: easing.accel }
const BURST_FADE_DELAY_MS = 330
const BURST_RISE = 26
const FLOAT_RISE = 18
/** From here on a flying emoji fades. */
const FADE_FROM = 0.8

const LANDING_SIDE = 16
const LANDING_BELOW = 12

interface Landing extends Point {
  /** The reaction itself may make room for its chip, and so move the bubble. */
  below: BubblePlace
}

/** Where the reactions of a bubble show. */
export const reactionLanding = (rect: BubblePlace, isOwn: boolean): Landing => ({
  x: isOwn ? rect.x + rect.width - LANDING_SIDE : rect.x + LANDING_SIDE,
  y: rect.y + rect.height + LANDING_BELOW,
  below: rect,
})

/** An effect that only plays: it never counts as an open overlay. */
function play(exitMs: number, draw: (overlay: OverlayControl) => ReactNode): void {
  showOverlay(draw, { exitMs }).close()
}

export function flyEmoji(emoji: string, from: Point, to: Landing): void {
  play(FLIGHT_EXIT_MS, ({ remove }) => <Flight emoji={emoji} from={from} to={to} onEnd={remove} />)
}

/** Bursts at a point, then flies on to another one, or floats away without one. */
export function burstEmoji(emoji: string, at: Point, to: Landing | null): void {
  if (reduceMotionNow()) return
  play(BURST_EXIT_MS, ({ remove }) => <Burst emoji={emoji} at={at} to={to} onEnd={remove} />)
}

/** The way of a thing thrown from one point to another, and how much is left to see of it. */
function along(flight: SharedValue<number>, from: Point, to: Point, drift: SharedValue<number>) {
  'worklet'
  const v = flight.get()
  const across = curve.outQuint(v)
  return {
    across,
    x: from.x + (to.x - from.x) * across,
    y: from.y + (to.y + drift.get() - from.y) * curve.standard(v),
    opacity: v < FADE_FROM ? 1 : (1 - v) / (1 - FADE_FROM),
  }
}

interface FlightProps {
  emoji: string
  from: Point
  to: Landing
  onEnd: () => void
}

function Flight({ emoji, from, to, onEnd }: FlightProps) {
  const flight = useSharedValue(0)
  const drift = useDrift(to.below)
  useEffect(() => {
    flight.set(withTiming(1, FLIGHT, () => scheduleOnRN(onEnd)))
  }, [flight, onEnd])
  const style = useAnimatedStyle(() => {
    const { x, y, across, opacity } = along(flight, from, to, drift)
    return { opacity, transform: [{ translateX: x }, { translateY: y }, { scale: 1 - 0.45 * across }] }
  })
  return (
    <Animated.View style={[styles.flight, style]}>
      <Text allowFontScaling={false} style={styles.flightEmoji}>
        {emoji}
      </Text>
    </Animated.View>
  )
}

interface BurstProps {
  emoji: string
  at: Point
  to: Landing | null
  onEnd: () => void
}

function Burst({ emoji, at, to, onEnd }: BurstProps) {
  const size = useSharedValue(0)
  const flight = useSharedValue(0)
  const shown = useSharedValue(1)
  const flies = to !== null
  const start = { x: at.x, y: at.y - BURST_RISE }
  const target = to ?? start
  const drift = useDrift(to?.below ?? null)

  useEffect(() => {
    const end = () => {
      'worklet'
      scheduleOnRN(onEnd)
    }
    size.set(withSpring(1, spring.pop))
    if (flies) flight.set(withDelay(BURST_STAY_MS, withTiming(1, FLIGHT, end)))
    else shown.set(withDelay(BURST_FADE_DELAY_MS, withTiming(0, BURST_FADE, end)))
  }, [size, flight, shown, flies, onEnd])

  const style = useAnimatedStyle(() => {
    const { x, y, across, opacity } = along(flight, start, target, drift)
    return {
      opacity: opacity * shown.get(),
      transform: [
        { translateX: x },
        { translateY: y - FLOAT_RISE * (1 - shown.get()) },
        { scale: size.get() * 1.25 * (1 - 0.65 * across) },
      ],
    }
  })
  return (
    <Animated.View style={[styles.burst, style]}>
      <Text allowFontScaling={false} style={styles.burstEmoji}>
        {emoji}
      </Text>
    </Animated.View>
  )
}

/** Centred on the window's corner, from where it is moved. */
const box = (size: number) =>
  ({
    position: 'absolute',
    left: -size / 2,
    top: -size / 2,
    width: size,
    height: size,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  }) as const

const styles = StyleSheet.create({
  flight: box(32),
  flightEmoji: { fontSize: 24, lineHeight: 32 },
  burst: box(44),
  burstEmoji: { fontSize: 34, lineHeight: 44 },
})
