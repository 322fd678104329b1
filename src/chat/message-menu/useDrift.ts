import { useEffect } from 'react'
import { type SharedValue, useSharedValue } from 'react-native-reanimated'
import type { BubblePlace } from '@/chat/bubbleTypes'

/** How far down a bubble has moved since it was measured, for what is drawn over a list that moves on. */
export function useDrift(place: BubblePlace | null): SharedValue<number> {
  const drift = useSharedValue(0)
  useEffect(() => {
    if (!place) return
    let frame = 0
    let on = true
    const follow = async () => {
      const box = await place.now()
      if (!on) return
      // A pressed bubble is drawn smaller, around its middle.
      if (box) drift.set(box.y + box.height / 2 - place.y - place.height / 2)
      frame = requestAnimationFrame(follow)
    }
    void follow()
    return () => {
      on = false
      cancelAnimationFrame(frame)
    }
  }, [place, drift])
  return drift
}
