import { Gesture } from 'react-native-gesture-handler'
import {
  cancelAnimation,
  makeMutable,
  type SharedValue,
  withDecay,
  withSpring,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { spring, type SpringPreset, springTo } from '@/ui/motion/motion'
import { clamp, rubberBand } from '@/ui/motion/motionRules'
import { NO_STEP, releaseSpeed, stepOf } from '@/ui/motion/releaseSpeed'
import {
  doubleTapTarget,
  MEDIA_ZOOM,
  type Offset,
  panBounds,
  settleZoom,
  shouldDismissMedia,
  zoomAround,
  type ZoomPan,
} from './mediaGeometry'
import type { ViewerValues } from './viewerMotion'

const PAN_START = 6
const SWIPE_START = 12
/** A swipe is steeper than this. */
const SWIPE_SLOPE = 1.3
const SIDEWAYS = 24
const DOUBLE_TAP_MS = 260
const DOUBLE_TAP_TRAVEL = 20
const TAP_TRAVEL = 12
/** How far a zoomed picture can be pulled past its edge. */
const PULL_MAX = 90

interface GestureInput {
  values: ViewerValues
  enabled: boolean
  isPicture: boolean
  onDismiss: () => void
  onTap: () => void
}

/** What fingers do to the picture: pinch and move it, zoom by a double tap, throw it away, hide the bar. */
export function viewerGestures({ values, enabled, isPicture, onDismiss, onTap }: GestureInput) {
  const drag = dragGesture(values, onDismiss).enabled(enabled)
  if (!isPicture) return drag
  const single = Gesture.Tap()
    .enabled(enabled)
    .maxDistance(TAP_TRAVEL)
    .onEnd((_event, completed) => {
      if (completed) scheduleOnRN(onTap)
    })
  const taps = Gesture.Exclusive(doubleTapGesture(values).enabled(enabled), single)
  return Gesture.Simultaneous(pinchGesture(values).enabled(enabled), drag, taps)
}

function fromMiddle(x: number, y: number, { layer }: ViewerValues): Offset {
  'worklet'
  const { w, h } = layer.get()
  return { x: x - w / 2, y: y - h / 2 }
}

function panOf({ panX, panY }: ViewerValues): Offset {
  'worklet'
  return { x: panX.get(), y: panY.get() }
}

function springInto({ zoom, panX, panY }: ViewerValues, target: ZoomPan, preset: SpringPreset) {
  'worklet'
  zoom.set(withSpring(target.z, preset))
  panX.set(withSpring(target.x, preset))
  panY.set(withSpring(target.y, preset))
}

/** In a window that was turned, nothing is free beside a picture that is larger. */
export function keepInside(values: ViewerValues): void {
  'worklet'
  const { w, h } = values.layer.get()
  const target = settleZoom(values.zoom.get(), panOf(values), { x: 0, y: 0 }, values.fit.get(), w, h)
  springInto(values, target, spring.fastSpatial)
}

function stopPicture({ zoom, panX, panY }: ViewerValues): void {
  'worklet'
  cancelAnimation(zoom)
  cancelAnimation(panX)
  cancelAnimation(panY)
}

function pinchGesture(values: ViewerValues) {
  const start = makeMutable({ zoom: 1, pan: { x: 0, y: 0 }, focal: { x: 0, y: 0 } })
  const focal = makeMutable<Offset>({ x: 0, y: 0 })
  return Gesture.Pinch()
    .onStart(({ focalX, focalY }) => {
      stopPicture(values)
      focal.set(fromMiddle(focalX, focalY, values))
      start.set({ zoom: values.zoom.get(), pan: panOf(values), focal: focal.get() })
    })
    .onUpdate(({ scale, focalX, focalY }) => {
      const from = start.get()
      const zoom = clamp(from.zoom * scale, MEDIA_ZOOM.pinchMin, MEDIA_ZOOM.pinchMax)
      focal.set(fromMiddle(focalX, focalY, values))
      const pan = zoomAround(from.focal, focal.get(), from.pan, from.zoom, zoom)
      values.zoom.set(zoom)
      values.panX.set(pan.x)
      values.panY.set(pan.y)
    })
    .onEnd(() => {
      const { w, h } = values.layer.get()
      const target = settleZoom(values.zoom.get(), panOf(values), focal.get(), values.fit.get(), w, h)
      springInto(values, target, spring.fastSpatial)
    })
}

function doubleTapGesture(values: ViewerValues) {
  return Gesture.Tap()
    .numberOfTaps(2)
    .maxDelay(DOUBLE_TAP_MS)
    .maxDistance(DOUBLE_TAP_TRAVEL)
    .onEnd(({ x, y }, completed) => {
      if (!completed) return
      const { w, h } = values.layer.get()
      const tap = fromMiddle(x, y, values)
      springInto(
        values,
        doubleTapTarget(tap, values.zoom.get(), values.fit.get(), w, h),
        spring.defaultSpatial,
      )
    })
}

/** Lets the picture run on and bounce at an edge; one that was pulled past its edge springs back. */
function glide(pan: SharedValue<number>, velocity: number, limit: number): void {
  'worklet'
  if (Math.abs(pan.get()) >= limit) {
    pan.set(withSpring(clamp(pan.get(), -limit, limit), springTo(spring.fastSpatial, velocity)))
  } else {
    const bounce = { rubberBandEffect: true, rubberBandFactor: 0.7 } as const
    pan.set(withDecay({ ...bounce, velocity, clamp: [-limit, limit] }))
  }
}

type DragMode = 'none' | 'pan' | 'swipe'

/** One finger: it moves a zoomed picture, and throws away one that is not. */
function dragGesture(values: ViewerValues, onDismiss: () => void) {
  const mode = makeMutable<DragMode>('none')
  const touch = makeMutable<Offset>({ x: 0, y: 0 })
  const from = makeMutable<Offset>({ x: 0, y: 0 })
  const lastStep = makeMutable(NO_STEP)
  const { zoom, panX, panY, drag, fling, fit, layer } = values

  const bounds = () => {
    'worklet'
    const { w, h } = layer.get()
    return panBounds(fit.get(), zoom.get(), w, h)
  }

  return Gesture.Pan()
    .manualActivation(true)
    .onTouchesDown(({ numberOfTouches, allTouches: [first] }, state) => {
      if (numberOfTouches === 1 && first) touch.set({ x: first.absoluteX, y: first.absoluteY })
      else if (mode.get() === 'none') state.fail()
      else state.end()
    })
    .onTouchesMove(({ numberOfTouches, allTouches: [first] }, state) => {
      if (mode.get() !== 'none') return
      if (numberOfTouches !== 1 || !first) return state.fail()
      const dx = Math.abs(first.absoluteX - touch.get().x)
      const dy = Math.abs(first.absoluteY - touch.get().y)
      if (zoom.get() > MEDIA_ZOOM.zoomedAbove) {
        if (Math.hypot(dx, dy) <= PAN_START) return
        mode.set('pan')
        state.activate()
      } else if (dy > SWIPE_START && dy > SWIPE_SLOPE * dx) {
        mode.set('swipe')
        state.activate()
      } else if (dx > SIDEWAYS) state.fail()
    })
    .onStart(() => {
      if (mode.get() === 'pan') {
        cancelAnimation(panX)
        cancelAnimation(panY)
        from.set(panOf(values))
      } else {
        cancelAnimation(drag)
        from.set({ x: 0, y: drag.get() })
      }
    })
    .onChange((event) => {
      lastStep.set(stepOf(event))
      const x = from.get().x + event.absoluteX - touch.get().x
      const y = from.get().y + event.absoluteY - touch.get().y
      if (mode.get() === 'pan') {
        const limit = bounds()
        panX.set(rubberBand(x, limit.x, PULL_MAX))
        panY.set(rubberBand(y, limit.y, PULL_MAX))
      } else drag.set(y)
    })
    .onEnd((event) => {
      const speed = releaseSpeed(event, lastStep.get())
      if (mode.get() === 'pan') {
        const limit = bounds()
        glide(panX, speed.x, limit.x)
        glide(panY, speed.y, limit.y)
      } else if (shouldDismissMedia(drag.get(), speed.y, layer.get().h)) {
        fling.set(speed.y)
        scheduleOnRN(onDismiss)
      } else drag.set(withSpring(0, springTo(spring.fastSpatial, speed.y)))
    })
    .onFinalize(() => {
      mode.set('none')
    })
}
