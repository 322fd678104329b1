import { useEffect } from 'react'
import {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { isInCall, useCall } from '@/calls/callStore'
import { duration, easing, spring, useReduceMotion } from '@/ui/motion/motion'
import type { RingChoice } from './ringChoice'

const IN = { duration: 260, easing: easing.outQuint }
const RISE = { duration: 320, easing: easing.emphasizedDecelerate }
const GROW = { duration: 200, easing: easing.out }
const ANSWERED_MS = 220
const LEFT_MS = 260
const REST_MS = 800
/** The handset shakes to these angles, each for so long. */
const SHAKES = [
  [-16, 90],
  [16, 120],
  [-10, 110],
  [6, 100],
  [0, 90],
] as const

/** How the ring screen comes, nudges and goes. */
export function useRingMotion(visible: boolean, choice: RingChoice | null, onExited: () => void) {
  const opacity = useSharedValue(0)
  const shown = useSharedValue(0)
  const said = useSharedValue(0)
  const offered = useSharedValue(0)
  const answerGrow = useSharedValue(1)
  const declineGrow = useSharedValue(1)
  const { nudge, bump } = useNudge(visible && !choice)

  useEffect(() => {
    if (!visible) return
    answerGrow.set(1)
    declineGrow.set(1)
    opacity.set(withTiming(1, IN))
    shown.set(withSpring(1, spring.pop))
    said.set(withDelay(90, withTiming(1, RISE)))
    offered.set(withDelay(180, withTiming(1, RISE)))
  }, [visible, opacity, shown, said, offered, answerGrow, declineGrow])

  useEffect(() => {
    if (visible) return
    // Answered from the notice, there is a call but no choice.
    const isAnswered = choice === 'answer' || isInCall(useCall.getState())
    if (isAnswered) answerGrow.set(withTiming(1.22, GROW))
    else if (choice === 'decline') declineGrow.set(withTiming(0.72, GROW))
    const exit = { duration: isAnswered ? ANSWERED_MS : LEFT_MS, easing: easing.accel }
    opacity.set(
      withTiming(0, exit, (finished) => {
        if (finished) scheduleOnRN(onExited)
      }),
    )
  }, [visible, choice, onExited, opacity, answerGrow, declineGrow])

  return {
    nudge,
    screen: useAnimatedStyle(() => ({ opacity: opacity.get() })),
    picture: useAnimatedStyle(() => ({
      opacity: Math.min(1, shown.get() * 1.6),
      transform: [{ scale: 0.8 + 0.2 * shown.get() }],
    })),
    words: useAnimatedStyle(() => ({
      opacity: said.get(),
      transform: [{ translateY: 14 * (1 - said.get()) }],
    })),
    buttons: useAnimatedStyle(() => ({
      opacity: offered.get(),
      transform: [{ translateY: 36 * (1 - offered.get()) }],
    })),
    answer: useAnimatedStyle(() => ({ transform: [{ scale: answerGrow.get() * bump.get() }] })),
    decline: useAnimatedStyle(() => ({ transform: [{ scale: declineGrow.get() }] })),
  }
}

/** The answer button asks for attention. */
function useNudge(wanted: boolean) {
  const isStill = useReduceMotion()
  const nudge = useSharedValue(0)
  const bump = useSharedValue(1)
  const nudges = wanted && !isStill

  useEffect(() => {
    if (!nudges) {
      cancelAnimation(nudge)
      cancelAnimation(bump)
      nudge.set(withTiming(0, { duration: duration.fast }))
      bump.set(withTiming(1, { duration: duration.fast }))
      return
    }
    const shakes = SHAKES.map(([angle, ms]) => withTiming(angle, { duration: ms }))
    nudge.set(withRepeat(withDelay(REST_MS, withSequence(...shakes)), -1))
    const swell = withSequence(
      withTiming(1.08, { duration: 170, easing: easing.out }),
      withTiming(1, { duration: 340, easing: easing.inOut }),
    )
    bump.set(withRepeat(withDelay(REST_MS, swell), -1))
  }, [nudges, nudge, bump])

  return { nudge, bump }
}
