import { useEffect, useMemo } from 'react'
import { useWindowDimensions } from 'react-native'
import { Gesture } from 'react-native-gesture-handler'
import {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets'
import { easing, spring, springTo, timing } from '@/ui/motion/motion'
import { clamp, flingCloseMs, sheetCloseMs, sheetShouldDismiss } from '@/ui/motion/motionRules'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import { useLatest } from '@/ui/useLatest'
import { useCardGlide } from './cardGlide'

/** A closed card rests a little below the edge, its border with it. */
const BELOW_EDGE = 12

/** Constant for a kind of card, or every render would make its gesture again. */
export interface SheetDrag {
  /** Travel after which the drag takes the touch over, and after which it leaves it to the content. */
  activeY: number | [up: number, down: number]
  failY?: number
  failX: number
  /** Where a travel since rest brings the card. Runs on the UI thread. */
  follow: (travel: number) => number
}

interface SheetMotionOptions {
  visible: boolean
  /** Asks the owner to hide the card. */
  onClose: () => void
  /** The card has left the screen. */
  onGone: () => void
  drag: SheetDrag
  draggable: boolean
  /** Whether a card that changes its height glides to the new one. */
  glides: boolean
}

/**
 * The motion of a card on the bottom edge: opened, dragged, thrown or hidden by its owner. All decisions
 * are made on the UI thread, so that the card ends open or gone in whatever order they come.
 */
export function useSheetMotion({ visible, onClose, onGone, drag, draggable, glides }: SheetMotionOptions) {
  const window = useWindowDimensions()
  const offset = useSharedValue(window.height)
  const height = useSharedValue(0)
  const shown = useSharedValue(visible)
  const leaving = useSharedValue(false)
  /** Whether a finger has the card. A hide takes the card from the finger for good. */
  const held = useSharedValue(false)
  const heldFrom = useSharedValue(0)
  const lastStep = useSharedValue(NO_STEP)

  const exitDone = useLatest(() => {
    if (visible) scheduleOnUI(moves.open)
    else onGone()
  })
  const askToClose = useLatest(() => {
    if (visible) onClose()
  })

  const moves = useMemo(() => {
    const open = () => {
      'worklet'
      leaving.set(false)
      offset.set(withTiming(0, timing.sheetIn))
    }
    const leave = (duration: number) => {
      'worklet'
      leaving.set(true)
      offset.set(
        withTiming(height.get() + BELOW_EDGE, { duration, easing: easing.out }, (finished) => {
          if (finished) scheduleOnRN(exitDone)
        }),
      )
    }
    const show = (now: boolean) => {
      'worklet'
      shown.set(now)
      held.set(false)
      if (now) {
        if (height.get() > 0) open()
      } else if (height.get() <= 0) scheduleOnRN(exitDone)
      else if (!leaving.get()) leave(sheetCloseMs(offset.get(), height.get()))
    }
    const measured = (now: number) => {
      'worklet'
      const first = height.get() <= 0
      height.set(now)
      if (!first || !shown.get()) return
      offset.set(now)
      open()
    }
    return { open, leave, show, measured }
  }, [offset, height, shown, leaving, held, exitDone])

  useEffect(() => scheduleOnUI(moves.show, visible), [visible, moves])

  const card = useCardGlide((now) => scheduleOnUI(moves.measured, now), glides)

  const gesture = useMemo(() => {
    const { activeY, failY, failX, follow } = drag
    const pan = Gesture.Pan()
      .enabled(draggable)
      .activeOffsetY(activeY)
      .failOffsetX([-failX, failX])
      .onStart(() => {
        if (!shown.get()) return
        held.set(true)
        heldFrom.set(offset.get())
        leaving.set(false)
        cancelAnimation(offset)
      })
      .onChange((event) => {
        lastStep.set(stepOf(event))
        if (held.get()) offset.set(follow(heldFrom.get() + event.translationY))
      })
      .onEnd((event, completed) => {
        if (!held.get()) return
        held.set(false)
        const velocity = completed ? releaseSpeed(event, lastStep.get()).y : 0
        if (completed && sheetShouldDismiss(offset.get(), velocity)) {
          moves.leave(flingCloseMs(offset.get(), height.get(), velocity))
          scheduleOnRN(askToClose)
        } else {
          offset.set(withSpring(0, springTo(spring.fastSpatial, velocity)))
        }
      })
    return failY === undefined ? pan : pan.failOffsetY(failY)
  }, [drag, draggable, moves, askToClose, offset, height, shown, leaving, held, heldFrom, lastStep])

  const { glide, layout } = card
  const cardStyle = useAnimatedStyle(() => ({ transform: [{ translateY: offset.get() + glide.get() }] }))
  const backdropStyle = useAnimatedStyle(() => ({
    opacity: height.get() > 0 ? 1 - clamp(offset.get() / height.get(), 0, 1) : 0,
  }))

  return { gesture, askToClose, cardProps: card.props, cardStyle, layout, backdropStyle }
}
