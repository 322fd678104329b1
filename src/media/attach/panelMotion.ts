import { useEffect, useMemo, useState } from 'react'
import { Gesture } from 'react-native-gesture-handler'
import {
  cancelAnimation,
  makeMutable,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { useKeyboardMotion } from '@/platform/keyboard/keyboardMotion'
import { spring, springTo, timing } from '@/ui/motion/motion'
import { clamp, dimAmount } from '@/ui/motion/motionRules'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import { BELOW_EDGE, HEADER_H, panelDim, panelTarget, restOf } from './attachRules'

const DRAG_START = 10
const SIDEWAYS = 24

interface PanelMotionInput {
  height: number
  bottomInset: number
  closing: boolean
  /** Their list takes every drag below the header. */
  albumsShown: boolean
  onClose: () => void
  onGone: () => void
}

/** The attach panel's way in, out and between its two heights. */
export function usePanelMotion(input: PanelMotionInput) {
  const { height, bottomInset, closing, albumsShown, onClose, onGone } = input
  const rest = restOf(height)
  const below = height + BELOW_EDGE
  const offset = useSharedValue(below)
  const scrolled = useSharedValue(0)
  const { covered } = useKeyboardMotion()
  const [expanded, setExpanded] = useState(false)

  useEffect(() => {
    if (!closing) offset.set(withTiming(expanded ? 0 : rest, timing.sheetIn))
    // A drag finds its own end; this one is for the opening and for a window that changes its size.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [closing, rest, offset])

  useEffect(() => {
    if (!closing) return
    offset.set(
      withTiming(below, timing.sheetOut, (finished) => {
        if (finished) scheduleOnRN(onGone)
      }),
    )
  }, [closing, below, offset, onGone])

  const { pan, lists } = useMemo(() => {
    const from = makeMutable(0)
    const holds = makeMutable(false)
    const lastStep = makeMutable(NO_STEP)
    const lists = Gesture.Native()
    const pan = Gesture.Pan()
      .enabled(!closing)
      .activeOffsetY([-DRAG_START, DRAG_START])
      .failOffsetX([-SIDEWAYS, SIDEWAYS])
      .simultaneousWithExternalGesture(lists)
      .onStart(({ y, translationY }) => {
        const inHeader = y - translationY < HEADER_H
        holds.set(inHeader || (!albumsShown && (offset.get() > 0.5 || scrolled.get() <= 1)))
        if (!holds.get()) return
        cancelAnimation(offset)
        from.set(offset.get())
      })
      .onChange((event) => {
        lastStep.set(stepOf(event))
        if (holds.get()) offset.set(clamp(from.get() + event.translationY, 0, below))
      })
      .onEnd((event) => {
        if (!holds.get()) return
        const speed = releaseSpeed(event, lastStep.get()).y
        const target = panelTarget(offset.get(), speed, rest)
        if (target === 'close') return scheduleOnRN(onClose)
        offset.set(withSpring(target, springTo(spring.fastSpatial, speed)))
        scheduleOnRN(setExpanded, target === 0)
      })
    return { pan, lists }
  }, [closing, albumsShown, rest, below, offset, scrolled, onClose])

  const scroll = useAnimatedScrollHandler((event) => {
    scrolled.set(event.contentOffset.y)
  })
  const panel = useAnimatedStyle(() => ({ transform: [{ translateY: offset.get() }] }))
  const dim = useAnimatedStyle(() => ({ opacity: dimAmount.sheet * panelDim(offset.get(), rest, height) }))
  const bar = useAnimatedStyle(() => ({
    transform: [{ translateY: Math.max(0, offset.get() - rest) - Math.max(0, covered.get() - bottomInset) }],
  }))
  return { rest, expanded, pan, lists, scroll, styles: { panel, dim, bar } }
}
