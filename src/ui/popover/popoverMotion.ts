import { useCallback, useEffect, useRef } from 'react'
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { timing } from '@/ui/motion/motion'
import { staggerTotalMs } from '@/ui/motion/motionRules'
import type { PopoverPlacement } from './popoverPlacement'
import type { RowClock } from './PopoverRows'

const EXIT_SHIFT = 5

/** A menu grows out of its anchor once it has a place, follows its content, and fades as it closes. */
export function usePopoverMotion(
  placement: PopoverPlacement | null,
  { closing, rows, onGone }: { closing: boolean; rows: number; onGone: () => void },
) {
  const progress = useSharedValue(0)
  const exit = useSharedValue(0)
  const elapsed = useSharedValue(0)
  const total = useSharedValue(1)
  const cardTop = useSharedValue(0)
  const cardHeight = useSharedValue(0)
  const settled = useRef(false)
  const rowCount = useRef(1)
  rowCount.current = Math.max(1, rows)

  const settle = useCallback(() => {
    settled.current = true
  }, [])

  const placed = placement !== null
  useEffect(() => {
    if (!placed) return
    const rowsMs = staggerTotalMs(rowCount.current)
    total.set(rowsMs)
    elapsed.set(withTiming(rowsMs, { duration: rowsMs, easing: Easing.linear }))
    progress.set(
      withTiming(1, timing.menuIn, () => {
        scheduleOnRN(settle)
      }),
    )
  }, [placed, settle, progress, elapsed, total])

  useEffect(() => {
    if (!closing) return
    exit.set(
      withTiming(1, timing.menuOut, (finished) => {
        // Nothing can be seen of the dim by then, and the screen below is wanted.
        if (finished) scheduleOnRN(onGone)
      }),
    )
  }, [closing, exit, onGone])

  const { top, height, above } = placement ?? { top: 0, height: 0, above: false }
  useEffect(() => {
    const moved = (to: number) => (settled.current ? withTiming(to, timing.list) : to)
    cardTop.set(moved(top))
    cardHeight.set(moved(height))
  }, [top, height, cardTop, cardHeight])

  const layerStyle = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.6 * progress.get()) * (1 - exit.get()),
    transform: [
      { translateY: exit.get() * (above ? EXIT_SHIFT : -EXIT_SHIFT) },
      { scale: 0.5 + 0.5 * progress.get() },
    ],
  }))
  const cardStyle = useAnimatedStyle(() => ({ top: cardTop.get(), height: cardHeight.get() }))

  const clock: RowClock = { elapsed, total, fromBelow: above }
  return { progress, clock, layerStyle, cardStyle }
}
