import { type RefObject, useLayoutEffect } from 'react'
import type { View, ViewStyle } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import type { Frame, PlayedOnce } from './playedOnceTypes'

const keyframe = ({ at, opacity, scale, easing = 'linear' }: Frame): Keyframe => ({
  offset: at,
  easing,
  ...(opacity !== undefined && { opacity }),
  ...(scale !== undefined && { transform: `scale(${scale})` }),
})

/** Plays a motion in a `TransitionView` that wears the style and the ref; it leaves nothing behind. */
export function usePlayedOnce(view: RefObject<View | null>, motion: PlayedOnce | null): ViewStyle | null {
  // As a style it would play again whenever the page shows the element again.
  useLayoutEffect(() => {
    const element = elementOf(view.current)
    if (!element || !motion) return
    const { frames, delay, duration } = motion
    const playing = element.animate(frames.map(keyframe), { delay, duration })
    return () => playing.cancel()
  }, [view, motion])
  return null
}
