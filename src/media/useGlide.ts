import { useEffect, useRef } from 'react'
import {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { easing, spring } from '@/ui/motion/motion'
import { glideFor } from './glideRules'

/** Follows the player's share of the track without stops between its reports. */
export function useProgressGlide(
  current: number,
  playing: boolean,
  duration: number,
  rate: number,
): SharedValue<number> {
  const shown = useSharedValue(current)
  const last = useRef(current)
  useEffect(() => {
    const { ms, linear } = glideFor(last.current, current, playing, duration, rate)
    last.current = current
    if (ms === 0) shown.set(current)
    else shown.set(withTiming(current, { duration: ms, easing: linear ? Easing.linear : easing.outQuint }))
  }, [current, playing, duration, rate, shown])
  return shown
}

const POP = { scale: 1.18, duration: 90 }

/** A style that pops on every later change of the value. */
export function usePop(value: unknown) {
  const scale = useSharedValue(1)
  const last = useRef(value)
  useEffect(() => {
    if (last.current === value) return
    last.current = value
    const up = withTiming(POP.scale, { duration: POP.duration, easing: easing.out })
    scale.set(withSequence(up, withSpring(1, spring.pop)))
  }, [value, scale])
  return useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }))
}
