import { useRef } from 'react'
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { useMeasured } from '@/ui/useMeasured'
import { reduceMotionNow, timing } from './motion'

/**
 * For a card whose pages differ in height: `content` goes to the view around the page, `room` to the one around
 * that. What grows or shrinks within a page is followed at once.
 */
export function useHeightGlide(page: string) {
  const last = useRef({ page, height: 0 })
  const missing = useSharedValue(0)
  const content = useMeasured(({ height }) => {
    const { page: before, height: from } = last.current
    last.current = { page, height }
    if (page === before || from === 0 || reduceMotionNow()) return
    missing.set(missing.get() + height - from)
    missing.set(withTiming(0, timing.list))
  })
  const room = useAnimatedStyle(() => ({ marginBottom: -missing.get() }))
  return { content, room }
}
