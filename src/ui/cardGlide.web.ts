import { useCallback, useRef } from 'react'
import type { View } from 'react-native'
import { useSharedValue, withTiming } from 'react-native-reanimated'
import { reduceMotionNow, timing } from './motion'
import { useLatest } from './usePresence'

/**
 * Tells a bottom card's height and lets the card glide to a new one. `glide` is how far the card still
 * stands from its place. The observer speaks before the browser paints, so the new height never flashes.
 */
export function useCardGlide(measured: (height: number) => void, glides: boolean) {
  const glide = useSharedValue(0)
  const last = useRef(0)

  const resized = useLatest((height: number) => {
    const grown = height - last.current
    if (glides && last.current > 0 && !reduceMotionNow()) {
      glide.set(glide.get() + grown)
      glide.set(withTiming(0, timing.list))
    }
    last.current = height
    measured(height)
  })

  const ref = useCallback(
    (view: View | null) => {
      if (!view) return
      const card = view as unknown as HTMLElement
      const observer = new ResizeObserver(() => resized(card.offsetHeight))
      observer.observe(card)
      return () => {
        observer.disconnect()
        last.current = 0
      }
    },
    [resized],
  )
  return { glide, props: { ref } }
}
