import { type ReactNode, useEffect, useMemo } from 'react'
import { type GestureResponderEvent, StyleSheet, View } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, {
  cancelAnimation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { easing, spring, springTo, useReduceMotion } from '@/ui/motion/motion'
import { clamp, ringReleaseActs, ringSlideActs, rubberBand, threshold } from '@/ui/motion/motionRules'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'

const SIDEWAYS = 36
/** How far the button rises past its mark. */
const PULL_MAX = 36
const WAVE_MS = 1300
const HINT_GONE = 40
/** From the top down. */
const CHEVRONS = [2, 1, 0]

interface SlideButtonProps {
  children: ReactNode
  /** false when the action was refused: the button springs back. */
  onAct: () => boolean
  /** Invites to slide by chevrons. */
  hint: boolean
  /** The action is under way; until it is over the button stays where the slide left it. */
  acting: boolean
}

/**
 * The press of a button that stands in a slide button, for keys and screen readers. Fingers are told by the
 * gesture: a mouse ends also a slide that was given up with a click.
 */
export const keyPress = (act: () => void) => (event?: GestureResponderEvent) => {
  const clicks = (event?.nativeEvent as { detail?: number } | undefined)?.detail
  if (!clicks) act()
}

/** Acts on a slide up, a throw up or a tap. */
export function SlideButton({ children, onAct, hint, acting }: SlideButtonProps) {
  const drag = useSharedValue(0)
  const isArmed = useSharedValue(false)
  const downAt = useSharedValue(0)
  const peak = useSharedValue(0)
  /** Where the finger came down: the gesture itself counts from where it woke. */
  const from = useSharedValue({ x: 0, y: 0 })
  const lastStep = useSharedValue(NO_STEP)

  const act = useLatest(() => {
    if (!onAct()) drag.set(withSpring(0, spring.snap))
  })
  useEffect(() => {
    if (!acting) drag.set(withSpring(0, spring.snap))
  }, [acting, drag])

  const gesture = useMemo(() => {
    const slide = Gesture.Pan()
      .activeOffsetY(-threshold.ringTapSlop)
      .failOffsetX([-SIDEWAYS, SIDEWAYS])
      .onBegin(({ absoluteX, absoluteY }) => {
        downAt.set(performance.now())
        peak.set(0)
        from.set({ x: absoluteX, y: absoluteY })
        lastStep.set(NO_STEP)
      })
      .onChange((event) => {
        const { absoluteX, absoluteY } = event
        lastStep.set(stepOf(event))
        const { x, y } = from.get()
        const up = Math.max(0, y - absoluteY)
        peak.set(Math.max(peak.get(), Math.hypot(absoluteX - x, absoluteY - y)))
        drag.set(-rubberBand(up, threshold.ringSlideAct, PULL_MAX))
        const arms = up >= threshold.ringSlideAct
        if (arms && !isArmed.get()) scheduleOnRN(haptic, 'impact')
        isArmed.set(arms)
      })
      .onEnd((event, completed) => {
        isArmed.set(false)
        const velocityY = releaseSpeed(event, lastStep.get()).y
        if (completed && ringSlideActs(event.absoluteY - from.get().y, velocityY)) scheduleOnRN(act)
        else if (completed && ringReleaseActs(peak.get(), performance.now() - downAt.get())) {
          drag.set(withSpring(0, spring.snap))
          scheduleOnRN(act)
        } else drag.set(withSpring(0, springTo(spring.snap, velocityY)))
      })
    const tap = Gesture.Tap()
      .maxDistance(threshold.ringTapSlop)
      .maxDuration(threshold.ringTapMaxMs)
      .onEnd((_event, completed) => {
        if (completed) scheduleOnRN(act)
      })
    return Gesture.Exclusive(slide, tap)
  }, [act, drag, isArmed, downAt, peak, from, lastStep])

  const lifted = useAnimatedStyle(() => ({ transform: [{ translateY: drag.get() }] }))
  return (
    <GestureDetector gesture={gesture}>
      <Animated.View style={lifted}>
        <View style={styles.hint}>{hint && <Hint drag={drag} />}</View>
        {children}
      </Animated.View>
    </GestureDetector>
  )
}

function Hint({ drag }: { drag: SharedValue<number> }) {
  const isStill = useReduceMotion()
  const wave = useSharedValue(0)
  useEffect(() => {
    wave.set(0)
    if (isStill) return
    wave.set(withRepeat(withTiming(1, { duration: WAVE_MS, easing: easing.inOut }), -1))
    return () => cancelAnimation(wave)
  }, [isStill, wave])
  const fade = useAnimatedStyle(() => ({ opacity: 1 - clamp(-drag.get() / HINT_GONE, 0, 1) }))
  return (
    <Animated.View style={fade} pointerEvents="none">
      {CHEVRONS.map((index) => (
        <Chevron key={index} index={index} wave={wave} />
      ))}
    </Animated.View>
  )
}

/** The glow climbs from the lowest to the highest. */
function Chevron({ index, wave }: { index: number; wave: SharedValue<number> }) {
  const start = 0.22 * index
  const glow = useAnimatedStyle(() => ({
    opacity: interpolate(wave.get(), [start, start + 0.25, start + 0.55], [0.18, 0.9, 0.18], 'clamp'),
  }))
  return (
    <Animated.View style={[styles.chevron, glow]}>
      <Icon name="chevron-up" size={18} color={colors.textHeading} strokeWidth={2.5} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  hint: { height: 46, alignItems: 'center', justifyContent: 'flex-end' },
  chevron: { marginTop: -6 },
})
