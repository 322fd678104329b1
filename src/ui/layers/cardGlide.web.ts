import { useRef } from 'react'
import type { ViewStyle } from 'react-native'
import { useSharedValue, withTiming } from 'react-native-reanimated'
import { reduceMotionNow, timing } from '@/ui/motion/motion'
import { useMeasured } from '@/ui/useMeasured'

/** The card has its new height at once: a higher page that leaves is seen below it until it has gone. */
export const glideClip = {
  overflow: 'visible',
  clipPath: 'inset(0 0 -100vh round 20px 20px 0 0)',
} as ViewStyle

/**
 * Tells a bottom card's height and lets the card glide to a new one. `glide` is how far the card still
 * stands from its place.
 */
export function useCardGlide(measured: (height: number) => void, glides: boolean) {
  const glide = useSharedValue(0)
  const last = useRef(0)
  const props = useMeasured(({ height }) => {
    const grown = height - last.current
    if (grown === 0) return
    if (glides && last.current > 0 && !reduceMotionNow()) {
      glide.set(glide.get() + grown)
      glide.set(withTiming(0, timing.list))
    }
    last.current = height
    measured(height)
  })
  return { glide, props, layout: undefined }
}
