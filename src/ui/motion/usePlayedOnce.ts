import { type RefObject, useMemo } from 'react'
import type { View, ViewStyle } from 'react-native'
import { css } from 'react-native-reanimated'
import type { Frame, PlayedOnce } from './playedOnceTypes'

const cssFrame = ({ at, opacity, scale, easing = 'linear' }: Frame) => [
  `${at * 100}%`,
  {
    ...(opacity !== undefined && { opacity }),
    ...(scale !== undefined && { transform: [{ scale }] }),
    animationTimingFunction: easing,
  },
]

/** Plays a motion in a `TransitionView` that wears the style and the ref; it leaves nothing behind. */
export function usePlayedOnce(_view: RefObject<View | null>, motion: PlayedOnce | null): ViewStyle | null {
  return useMemo(() => {
    if (!motion) return null
    const { frames, delay, duration } = motion
    return {
      animationName: css.keyframes(Object.fromEntries(frames.map(cssFrame))),
      animationDelay: `${delay}ms`,
      animationDuration: `${duration}ms`,
    } as ViewStyle
  }, [motion])
}
