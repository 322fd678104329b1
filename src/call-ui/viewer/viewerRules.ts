import { containSize } from '@/calls/video/fitRules'
import { clamp, threshold } from '@/ui/motion/motionRules'
import type { Rect } from '../stage/stageTypes'

/** Distances are measured from the middle of the screen, touches from its corner. */
export const VIEWER = { minZoom: 1, maxZoom: 4, doubleTapZoom: 2.5, dismissVelocity: 1000 } as const

/** A pinch may pass the range in which the picture comes to rest. */
const PINCH = { min: 0.8, max: 5 }
const UNKNOWN_ASPECT = 4 / 3
const LEAST_SCALE = 0.05

/** The size of the picture while it is not zoomed. */
export function fittedSize(aspect: number, screenW: number, screenH: number): { w: number; h: number } {
  'worklet'
  return containSize(aspect > 0 ? aspect : UNKNOWN_ASPECT, screenW, screenH)
}

/** Where the picture starts from, to lie over its tile. `cover`: the tile shows a part of it. */
export function zoomFrom(rect: Rect, screenW: number, screenH: number, aspect: number, cover: boolean) {
  'worklet'
  const fitted = fittedSize(aspect, screenW, screenH)
  const ratios = [rect.w / fitted.w, rect.h / fitted.h]
  return {
    scale: Math.max(LEAST_SCALE, cover ? Math.max(...ratios) : Math.min(...ratios)),
    x: rect.x + rect.w / 2 - screenW / 2,
    y: rect.y + rect.h / 2 - screenH / 2,
  }
}

export interface Zoom {
  s: number
  x: number
  y: number
}

export interface PinchStart extends Zoom {
  /** Between the fingers. */
  fx: number
  fy: number
  /** What the gesture read as its scale. */
  k: number
}

/** The point of the picture that lay between the fingers follows them. */
export function pinchFollow(
  start: PinchStart,
  focalX: number,
  focalY: number,
  reading: number,
  screenW: number,
  screenH: number,
): Zoom {
  'worklet'
  const base = start.s > 0 ? start.s : 1
  const s = clamp(base * (start.k > 0 ? reading / start.k : reading), PINCH.min, PINCH.max)
  const ratio = s / base
  return {
    s,
    x: focalX - screenW / 2 - ratio * (start.fx - screenW / 2 - start.x),
    y: focalY - screenH / 2 - ratio * (start.fy - screenH / 2 - start.y),
  }
}

/** One step of zoom about a point, which stays where it is. */
export function pinchStep(
  from: Zoom,
  focalX: number,
  focalY: number,
  factor: number,
  screenW: number,
  screenH: number,
  lowest: number = PINCH.min,
  highest: number = PINCH.max,
): Zoom {
  'worklet'
  const s = clamp(from.s * factor, lowest, highest)
  const ratio = s / from.s
  const a = focalX - screenW / 2
  const b = focalY - screenH / 2
  return { s, x: a - ratio * (a - from.x), y: b - ratio * (b - from.y) }
}

/** How far a zoomed picture can be moved and still cover the screen. */
export function panLimit(
  scale: number,
  contentW: number,
  contentH: number,
  screenW: number,
  screenH: number,
) {
  'worklet'
  return {
    x: Math.max(0, (contentW * scale - screenW) / 2),
    y: Math.max(0, (contentH * scale - screenH) / 2),
  }
}

export function viewerShouldDismiss(travel: number, velocity: number, screenH: number): boolean {
  'worklet'
  return (
    Math.abs(travel) > screenH * threshold.imageDismissFraction || Math.abs(velocity) > VIEWER.dismissVelocity
  )
}
