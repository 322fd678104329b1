/*
 * Moves the layers of the call screen and handles touches on the small picture. `useLayerMotion`
 * holds position, size, corner radius and visibility as shared values and glides them whenever the
 * slot changes. `usePipGesture` writes to the same values from the UI thread while a finger drags
 * or throws the picture. The two meet in `goal`, the place a layer is bound for: a throw sets it
 * first, so the layout that follows finds the layer already on its way.
 */
import { useEffect, useMemo, useState } from 'react'
import { Gesture } from 'react-native-gesture-handler'
import {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets'
import { haptic } from '@/ui/haptics'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import type { TimedRun } from '@/ui/motion/layoutMotionTypes'
import { easing, type SpringPreset, springTo } from '@/ui/motion/motion'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import { useLatest } from '@/ui/useLatest'
import { nearestCorner } from './pipRules'
import type { CallSlot, Rect, SlotKind } from './stageTypes'

export const MOVE = { duration: 280, easing: easing.m3Standard }
const SHOW = { duration: 220, easing: easing.outQuint }
const LIFT = { duration: 120, easing: easing.out }
const PIP_SPRING: SpringPreset = { stiffness: 420, damping: 34, mass: 1 }
const DRAG_START = 6
const TAP_MS = 300
/** Of the corner in which a tap on the small picture turns the camera. */
const FLIP_HIT = 44
/** So near, a layer is where it should be. */
const NEAR = 0.5

const IN = { duration: 260, easing: easing.outQuint } satisfies TimedRun
const OUT = { duration: 200, easing: easing.accel } satisfies TimedRun

/** Of somebody who comes into the call. */
export const LAYER_IN = entering({
  opacity: { from: 0, to: 1, run: IN },
  scale: { from: 0.88, to: 1, run: IN },
})
export const LAYER_OUT = exiting({
  opacity: { from: 1, to: 0, run: OUT },
  scale: { from: 1, to: 0.9, run: OUT },
})

const RADIUS = { stage: 0, pip: 14, tile: 12, hidden: 12 } as const
export const radiusOf = (kind: SlotKind): number => RADIUS[kind]

/**
 * Runs on the UI thread from the effect below, hence the worklet mark. Width and height count as
 * well, so a slot that only changes size still moves.
 */
const isNear = (a: Rect, b: Rect): boolean => {
  'worklet'
  return (
    Math.abs(a.x - b.x) <= NEAR &&
    Math.abs(a.y - b.y) <= NEAR &&
    Math.abs(a.w - b.w) <= NEAR &&
    Math.abs(a.h - b.h) <= NEAR
  )
}

/** A layer glides to wherever its slot is; `from`: where it takes over from another. */
export function useLayerMotion(slot: CallSlot, from: CallSlot | undefined) {
  // Only the first render decides the start. Later slots reach the layer through the effects, and
  // a later `from` is ignored.
  const [start] = useState(from ?? slot)
  const x = useSharedValue(start.x)
  const y = useSharedValue(start.y)
  const w = useSharedValue(start.w)
  const h = useSharedValue(start.h)
  // Where the layer is heading, not where it is: `x` and `y` lag behind it during a movement.
  const goal = useSharedValue<Rect>(start)
  const radius = useSharedValue(radiusOf(start.kind))
  const shown = useSharedValue(Number(start.kind !== 'hidden'))
  const dragX = useSharedValue(0)
  const dragY = useSharedValue(0)
  const lift = useSharedValue(0)
  // Starts at 0 only when taking over from another layer, then runs to 1 once; otherwise the
  // ground is solid from the beginning.
  const grounded = useSharedValue(Number(from === undefined))

  const { kind } = slot
  // Depends on the four numbers and not on `slot`, because each layout makes new slot objects even
  // when nothing has moved.
  useEffect(() => {
    const next = { x: slot.x, y: slot.y, w: slot.w, h: slot.h }
    // The comparison and the new goal belong on the UI thread, where the end of a drag writes
    // `goal` too.
    scheduleOnUI(() => {
      'worklet'
      // A thrown picture is on its way there already.
      if (isNear(goal.get(), next)) return
      goal.set(next)
      x.set(withTiming(next.x, MOVE))
      y.set(withTiming(next.y, MOVE))
      w.set(withTiming(next.w, MOVE))
      h.set(withTiming(next.h, MOVE))
    })
  }, [slot.x, slot.y, slot.w, slot.h, goal, x, y, w, h])

  useEffect(() => {
    radius.set(withTiming(radiusOf(kind), MOVE))
    shown.set(withTiming(Number(kind !== 'hidden'), SHOW))
  }, [kind, radius, shown])
  useEffect(() => {
    grounded.set(withTiming(1, MOVE))
  }, [grounded])

  const place = useAnimatedStyle(() => ({
    left: x.get(),
    top: y.get(),
    width: w.get(),
    height: h.get(),
  }))
  // The drag offset stays apart from `left` and `top` until release. Shown and fully lifted, a
  // layer has scale 1 * 1.05; hidden and at rest, 0.85.
  const body = useAnimatedStyle(() => ({
    opacity: shown.get(),
    borderRadius: radius.get(),
    transform: [
      { translateX: dragX.get() },
      { translateY: dragY.get() },
      { scale: (0.85 + 0.15 * shown.get()) * (1 + 0.05 * lift.get()) },
    ],
  }))
  // The layer before shows through until this one has a picture of its own.
  const ground = useAnimatedStyle(() => ({ opacity: grounded.get() }))
  // Kept in state so that the object stays the same across renders; a new one each time would make
  // `usePipGesture` build its gestures again.
  const [values] = useState({ x, y, w, goal, dragX, dragY, lift })
  return { place, body, ground, values }
}

export type LayerMotion = ReturnType<typeof useLayerMotion>

type LayerValues = Record<'x' | 'y' | 'w' | 'dragX' | 'dragY' | 'lift', SharedValue<number>> & {
  goal: SharedValue<Rect>
}

interface PipGestureInput {
  enabled: boolean
  corners: Rect[]
  /** A tap in the corner turns the camera. */
  canFlip: boolean
  onDragStart: () => void
  onSnap: (corner: number) => void
  onSwap: () => void
  onFlip: () => void
}

/** The small picture is dragged and thrown into corners; a tap changes it with the large one. */
export function usePipGesture(values: LayerValues, input: PipGestureInput) {
  const { enabled, canFlip } = input
  const corners = useSharedValue(input.corners)
  // New corners go into a shared value, so the worklets read them without the gesture being
  // rebuilt, even in the middle of a drag.
  useEffect(() => corners.set(input.corners), [input.corners, corners])
  const lastStep = useSharedValue(NO_STEP)
  /** Where the finger came down: the gesture itself counts from where it woke. */
  const from = useSharedValue({ x: 0, y: 0 })
  const dragStart = useLatest(input.onDragStart)
  const swap = useLatest(input.onSwap)
  const flip = useLatest(input.onFlip)
  const snap = useLatest((corner: number) => {
    haptic('tick')
    input.onSnap(corner)
  })

  return useMemo(() => {
    const { x, y, w, goal, dragX, dragY, lift } = values
    const pan = Gesture.Pan()
      .enabled(enabled)
      .minDistance(DRAG_START)
      .onBegin(({ absoluteX, absoluteY }) => {
        from.set({ x: absoluteX, y: absoluteY })
        lift.set(withTiming(1, LIFT))
      })
      .onStart(() => {
        scheduleOnRN(dragStart)
      })
      .onChange((event) => {
        lastStep.set(stepOf(event))
        // Measured from the touch down, so the picture also makes up the distance travelled before
        // the drag woke.
        dragX.set(event.absoluteX - from.get().x)
        dragY.set(event.absoluteY - from.get().y)
      })
      .onEnd((event) => {
        const places = corners.get()
        // Without corners there is nowhere to snap to, so the picture springs back to its slot and
        // `onSnap` isn't called.
        if (places.length === 0) {
          dragX.set(withSpring(0, PIP_SPRING))
          dragY.set(withSpring(0, PIP_SPRING))
          return
        }
        const speed = releaseSpeed(event, lastStep.get())
        // The place on screen at release, with the offset folded in. With `x` at 236 and `dragX`
        // at -100 it is 136; setting `x` to 136 and the offset to 0 together keeps the picture
        // from jumping before the spring starts.
        const at = { x: x.get() + dragX.get(), y: y.get() + dragY.get() }
        const index = nearestCorner(at.x, at.y, speed.x, speed.y, places)
        const corner = places[index]
        if (!corner) return
        // Before the screen lays out anew, so that the slot it gives starts no second movement.
        goal.set({ ...goal.get(), x: corner.x, y: corner.y })
        dragX.set(0)
        dragY.set(0)
        x.set(at.x)
        y.set(at.y)
        x.set(withSpring(corner.x, springTo(PIP_SPRING, speed.x)))
        y.set(withSpring(corner.y, springTo(PIP_SPRING, speed.y)))
        scheduleOnRN(snap, index)
      })
      .onFinalize(() => {
        // The lift begins on touch down, so it is taken back here, which also runs for touches
        // that never became a drag.
        lift.set(withSpring(0, PIP_SPRING))
      })
    const tap = Gesture.Tap()
      .enabled(enabled)
      .maxDuration(TAP_MS)
      .onEnd((event, completed) => {
        if (!completed) return
        // `event.x` and `event.y` count from the picture's own top left. At a width of 108 the
        // corner is x above 64 and y below 44.
        const flips = canFlip && event.x > w.get() - FLIP_HIT && event.y < FLIP_HIT
        scheduleOnRN(flips ? flip : swap)
      })
    // The drag has precedence: a tap counts only once the pan has failed, so letting go after a
    // drag doesn't also swap the pictures.
    return Gesture.Exclusive(pan, tap)
  }, [values, enabled, canFlip, corners, lastStep, from, dragStart, snap, swap, flip])
}
