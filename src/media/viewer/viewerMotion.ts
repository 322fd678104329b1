import { useState } from 'react'
import {
  cancelAnimation,
  makeMutable,
  useAnimatedStyle,
  useDerivedValue,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { easing } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { centredSource, dismissBackdrop, frameAt, type MediaRect, type MediaSource } from './mediaGeometry'

const OPEN = { duration: 260, easing: easing.outQuint }
const CLOSE = { duration: 230, easing: easing.outQuint }
const FADE = { duration: 150, easing: easing.outQuint }
/** A drag this long hides the bar, in px. */
const BAR_DRAG = 80
/** How large the picture is laid out, in fitted sizes: the phone reads no more of it than that shows. */
export const SHARPNESS = 2

export interface LayerSize {
  w: number
  h: number
}

const NOWHERE: MediaSource = { x: 0, y: 0, width: 1, height: 1, radius: 0 }

const createValues = () => ({
  /** Of the flight: 0 on the thumbnail, 1 at rest. */
  progress: makeMutable(0),
  zoom: makeMutable(1),
  panX: makeMutable(0),
  panY: makeMutable(0),
  /** The way of a swipe that may throw the picture away. */
  drag: makeMutable(0),
  /** Its speed when it was let go, in px/s. */
  fling: makeMutable(0),
  backdrop: makeMutable(1),
  fade: makeMutable(1),
  bar: makeMutable(1),
  source: makeMutable(NOWHERE),
  /** 1 while the source is no thumbnail: the picture fades in and out. */
  centred: makeMutable(0),
  /** 1 once there is a source; nothing shows before. */
  armed: makeMutable(0),
  fit: makeMutable<MediaRect>(NOWHERE),
  layer: makeMutable<LayerSize>({ w: 1, h: 1 }),
})

export type ViewerValues = ReturnType<typeof createValues>

/** All that moves in the viewer. Only the UI thread reads it, so that no movement draws the layer anew. */
export function useViewerValues(): ViewerValues {
  const [values] = useState(createValues)
  return values
}

export function useViewerStyles(values: ViewerValues) {
  const frame = useDerivedValue(() => {
    const { progress, source, fit, layer, zoom, panX, panY, drag } = values
    const { w, h } = layer.get()
    const pan = { x: panX.get(), y: panY.get() }
    return frameAt(progress.get(), source.get(), fit.get(), w, h, zoom.get(), pan, drag.get())
  })
  const clip = useAnimatedStyle(() => {
    const { tx, ty, sx, sy, radius } = frame.get()
    const shown = 1 + (clamp(values.progress.get(), 0, 1) - 1) * values.centred.get()
    return {
      opacity: values.armed.get() * values.fade.get() * shown,
      borderRadius: radius,
      transform: [{ translateX: tx }, { translateY: ty }, { scaleX: sx }, { scaleY: sy }],
    }
  })
  const content = useAnimatedStyle(() => {
    const { ix, iy } = frame.get()
    return { transform: [{ scaleX: ix }, { scaleY: iy }] }
  })
  const backdrop = useAnimatedStyle(() => ({
    opacity:
      clamp(values.progress.get(), 0, 1) *
      dismissBackdrop(values.drag.get(), values.layer.get().h) *
      values.backdrop.get(),
  }))
  const bar = useAnimatedStyle(() => ({
    opacity:
      values.bar.get() *
      clamp(values.progress.get(), 0, 1) *
      (1 - clamp(Math.abs(values.drag.get()) / BAR_DRAG, 0, 1)) *
      values.fade.get(),
  }))
  return { clip, content, backdrop, bar }
}

/** Without a thumbnail on the screen the picture comes out of the middle, or goes into it. */
export function aim(values: ViewerValues, thumbnail: MediaSource | null, fit: MediaRect): void {
  values.source.set(thumbnail ?? centredSource(fit))
  values.centred.set(thumbnail ? 0 : 1)
  values.armed.set(1)
}

export function flyOpen({ progress }: ViewerValues): void {
  progress.set(withTiming(1, OPEN))
}

export function showBar({ bar }: ViewerValues, shown: boolean): void {
  bar.set(withTiming(shown ? 1 : 0, FADE))
}

/** Back onto the thumbnail, off the screen after a swipe, or into the middle. */
export function flyAway(
  values: ViewerValues,
  thumbnail: MediaSource | null,
  fit: MediaRect,
  { h }: LayerSize,
  onGone: () => void,
): void {
  const { progress, zoom, panX, panY, drag, fling, backdrop, fade } = values
  for (const value of [zoom, panX, panY, drag]) cancelAnimation(value)
  const gone = (finished?: boolean) => {
    'worklet'
    if (finished) scheduleOnRN(onGone)
  }
  const way = drag.get()
  if (!thumbnail && Math.abs(way) > 1) {
    const speed = Math.abs(fling.get())
    const rest = speed > 0 ? ((h - Math.abs(way)) / speed) * 1000 : 220
    const exit = { duration: Math.round(clamp(rest, 120, 240)), easing: easing.accel }
    backdrop.set(withTiming(0, exit))
    fade.set(withTiming(0, exit))
    drag.set(withTiming(Math.sign(way) * h, exit, gone))
    return
  }
  aim(values, thumbnail, fit)
  if (!thumbnail) fade.set(withTiming(0, FADE))
  zoom.set(withTiming(1, CLOSE))
  panX.set(withTiming(0, CLOSE))
  panY.set(withTiming(0, CLOSE))
  progress.set(withTiming(0, CLOSE, gone))
}
