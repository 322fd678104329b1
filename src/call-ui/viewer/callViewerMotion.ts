import { useCallback, useMemo } from 'react'
import { Gesture } from 'react-native-gesture-handler'
import { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { easing, spring, springTo } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import type { BoxSize } from '../stage/stageTypes'
import {
  panLimit,
  pinchFollow,
  type PinchStart,
  pinchStep,
  VIEWER,
  viewerShouldDismiss,
  type Zoom,
} from './viewerRules'

const OPEN = { duration: 320, easing: easing.outQuint }
const CLOSE = { duration: 240, easing: easing.m3Standard }
const DOUBLE_TAP_MS = 260
const ZOOMED_ABOVE = 1.01
/** A drag this long hides the bar, in px. */
const BAR_DRAG = 120

interface ViewerBox extends BoxSize {
  /** The picture while it is not zoomed. */
  content: BoxSize
  /** Where it lies over its tile. */
  from: { scale: number; x: number; y: number }
}

/** How the video grows out of its tile, is zoomed, moved and thrown away. */
export function useCallViewerMotion(box: ViewerBox, onClose: () => void) {
  const { w, h, content, from } = box
  const opened = useSharedValue(0)
  const zoom = useSharedValue(1)
  const x = useSharedValue(0)
  const y = useSharedValue(0)
  const drag = useSharedValue(0)
  const panFrom = useSharedValue({ x: 0, y: 0, drag: 0 })
  const pinchFrom = useSharedValue<PinchStart>({ s: 1, x: 0, y: 0, fx: 0, fy: 0, k: 1 })
  const lastStep = useSharedValue(NO_STEP)

  const start = useCallback(() => opened.set(withTiming(1, OPEN)), [opened])
  const leave = useCallback(
    (onExited: () => void) => {
      for (const value of [drag, x, y]) value.set(withTiming(0, CLOSE))
      zoom.set(withTiming(1, CLOSE))
      opened.set(
        withTiming(0, CLOSE, (finished) => {
          if (finished) scheduleOnRN(onExited)
        }),
      )
    },
    [opened, zoom, x, y, drag],
  )

  const gesture = useMemo(() => {
    const restAt = (target: Zoom) => {
      'worklet'
      const s = clamp(target.s, VIEWER.minZoom, VIEWER.maxZoom)
      const limit = panLimit(s, content.w, content.h, w, h)
      zoom.set(withSpring(s, spring.fastSpatial))
      x.set(withSpring(clamp(target.x, -limit.x, limit.x), spring.fastSpatial))
      y.set(withSpring(clamp(target.y, -limit.y, limit.y), spring.fastSpatial))
      if (drag.get() !== 0) drag.set(withSpring(0, spring.fastSpatial))
    }
    const settle = () => {
      'worklet'
      restAt({ s: zoom.get(), x: x.get(), y: y.get() })
    }

    const pinch = Gesture.Pinch()
      .onStart(({ focalX: fx, focalY: fy, scale: k }) => {
        pinchFrom.set({ s: zoom.get(), x: x.get(), y: y.get(), fx, fy, k })
        if (drag.get() !== 0) drag.set(withSpring(0, spring.fastSpatial))
      })
      .onUpdate(({ focalX, focalY, scale }) => {
        const next = pinchFollow(pinchFrom.get(), focalX, focalY, scale, w, h)
        zoom.set(next.s)
        x.set(next.x)
        y.set(next.y)
      })
      .onEnd(settle)

    const pan = Gesture.Pan()
      .averageTouches(true)
      .onStart(() => {
        panFrom.set({ x: x.get(), y: y.get(), drag: drag.get() })
      })
      .onChange((event) => {
        lastStep.set(stepOf(event))
        const { translationX, translationY, numberOfPointers } = event
        const begun = panFrom.get()
        if (numberOfPointers > 1) {
          // Begins anew with every move, so that nothing jumps when a finger lifts.
          panFrom.set({
            x: x.get() - translationX,
            y: y.get() - translationY,
            drag: drag.get() - translationY,
          })
        } else if (zoom.get() > ZOOMED_ABOVE) {
          x.set(begun.x + translationX)
          y.set(begun.y + translationY)
        } else drag.set(begun.drag + translationY)
      })
      .onEnd((event) => {
        const speed = releaseSpeed(event, lastStep.get()).y
        if (zoom.get() > ZOOMED_ABOVE) settle()
        else if (viewerShouldDismiss(drag.get(), speed, h)) scheduleOnRN(onClose)
        else drag.set(withSpring(0, springTo(spring.snap, speed)))
      })

    const doubleTap = Gesture.Tap()
      .numberOfTaps(2)
      .maxDelay(DOUBLE_TAP_MS)
      .onEnd((event, completed) => {
        if (!completed) return
        const whole = { s: 1, x: 0, y: 0 }
        const target = VIEWER.doubleTapZoom
        if (zoom.get() > ZOOMED_ABOVE) restAt(whole)
        else restAt(pinchStep(whole, event.x, event.y, target, w, h, 1, target))
      })
    const tap = Gesture.Tap().onEnd((_event, completed) => {
      if (completed) scheduleOnRN(onClose)
    })
    return Gesture.Race(Gesture.Simultaneous(pinch, pan), Gesture.Exclusive(doubleTap, tap))
  }, [w, h, content, onClose, zoom, x, y, drag, panFrom, pinchFrom, lastStep])

  const picture = useAnimatedStyle(() => {
    const left = 1 - opened.get()
    const away = Math.min(1, Math.abs(drag.get()) / (0.6 * h))
    const grown = from.scale + (1 - from.scale) * opened.get()
    return {
      transform: [
        { translateX: from.x * left + x.get() },
        { translateY: from.y * left + y.get() + drag.get() },
        { scale: grown * zoom.get() * (1 - 0.15 * away) },
      ],
    }
  })
  const backdrop = useAnimatedStyle(() => ({
    opacity: opened.get() * (1 - Math.min(1, Math.abs(drag.get()) / (0.5 * h))),
  }))
  const bar = useAnimatedStyle(() => ({
    opacity: opened.get() * (1 - Math.min(1, Math.abs(drag.get()) / BAR_DRAG)),
  }))
  return { start, leave, gesture, picture, backdrop, bar }
}
