import { clamp, lerp, threshold } from '@/ui/motion/motionRules'

/**
 * Where a picture stands while it flies between its thumbnail and the middle of the screen, is zoomed or thrown
 * away. Pans, fingers and taps are told from the middle of the layer; rectangles from its corner.
 */

export interface Offset {
  x: number
  y: number
}

export interface MediaRect extends Offset {
  width: number
  height: number
}

/** A thumbnail, with the radius of its corners. */
export interface MediaSource extends MediaRect {
  radius: number
}

export interface ZoomPan extends Offset {
  z: number
}

/** The clip's way from the middle, its scales, those of the picture in it, and its own corner radius. */
export interface MediaFrame {
  tx: number
  ty: number
  sx: number
  sy: number
  ix: number
  iy: number
  radius: number
}

export const MEDIA_ZOOM = {
  max: 4,
  double: 2.5,
  /** While the fingers are still pinching. */
  pinchMin: 0.6,
  pinchMax: 6,
  zoomedAbove: 1.01,
} as const

/** A swipe let go at this speed throws the picture away; at half of it, the other way, it brings it back. */
export const MEDIA_DISMISS_VELOCITY = 1000

const CENTRE: ZoomPan = { z: 1, x: 0, y: 0 }

export function fitContain(naturalWidth: number, naturalHeight: number, w: number, h: number): MediaRect {
  'worklet'
  const known = naturalWidth > 0 && naturalHeight > 0 && w > 0 && h > 0
  if (!known) return { x: 0, y: 0, width: Math.max(0, w), height: Math.max(0, h) }
  const scale = Math.min(w / naturalWidth, h / naturalHeight)
  const width = naturalWidth * scale
  const height = naturalHeight * scale
  return { x: (w - width) / 2, y: (h - height) / 2, width, height }
}

/** The scale at which the fitted picture covers its thumbnail. */
export function coverScale(source: MediaRect, fit: MediaRect): number {
  'worklet'
  if (!(fit.width > 0) || !(fit.height > 0)) return 1
  return Math.max(source.width / fit.width, source.height / fit.height)
}

/** Stands in for a thumbnail that is not on the screen. */
export function centredSource(fit: MediaRect, shrink = 0.85): MediaSource {
  'worklet'
  const width = fit.width * shrink
  const height = fit.height * shrink
  return {
    x: fit.x + (fit.width - width) / 2,
    y: fit.y + (fit.height - height) / 2,
    width,
    height,
    radius: 0,
  }
}

export function dismissShrink(dy: number, h: number): number {
  'worklet'
  return h > 0 ? 1 - 0.15 * clamp(Math.abs(dy) / (h / 3), 0, 1) : 1
}

export function dismissBackdrop(dy: number, h: number): number {
  'worklet'
  return h > 0 ? Math.max(0.35, 1 - Math.abs(dy) / (h / 2)) : 1
}

export function shouldDismissMedia(dy: number, vy: number, h: number): boolean {
  'worklet'
  const way = Math.sign(dy)
  const speed = Math.abs(vy)
  if (speed >= MEDIA_DISMISS_VELOCITY && (way === 0 || Math.sign(vy) === way)) return true
  if (speed >= MEDIA_DISMISS_VELOCITY / 2 && way !== 0 && Math.sign(vy) === -way) return false
  return Math.abs(dy) > h * threshold.imageDismissFraction
}

/** How far the picture's middle may go before a gap opens at an edge. */
export function panBounds(fit: MediaRect, z: number, w: number, h: number): Offset {
  'worklet'
  return { x: Math.max(0, (fit.width * z - w) / 2), y: Math.max(0, (fit.height * z - h) / 2) }
}

export function clampPan(pan: Offset, bounds: Offset): Offset {
  'worklet'
  return { x: clamp(pan.x, -bounds.x, bounds.x), y: clamp(pan.y, -bounds.y, bounds.y) }
}

/** The pan that keeps under the fingers what lay under them when the zoom was `z0`. */
export function zoomAround(f0: Offset, f: Offset, p0: Offset, z0: number, z: number): Offset {
  'worklet'
  const k = z0 > 0 ? z / z0 : 1
  return { x: f.x - (f0.x - p0.x) * k, y: f.y - (f0.y - p0.y) * k }
}

/** Where a picture comes to rest after a pinch. */
export function settleZoom(
  z: number,
  pan: Offset,
  focal: Offset,
  fit: MediaRect,
  w: number,
  h: number,
): ZoomPan {
  'worklet'
  if (z <= 1) return CENTRE
  const rest = Math.min(z, MEDIA_ZOOM.max)
  const about = rest < z ? zoomAround(focal, focal, pan, z, rest) : pan
  return { z: rest, ...clampPan(about, panBounds(fit, rest, w, h)) }
}

export function doubleTapTarget(
  tap: Offset,
  z: number,
  fit: MediaRect,
  w: number,
  h: number,
  target: number = MEDIA_ZOOM.double,
): ZoomPan {
  'worklet'
  if (z > MEDIA_ZOOM.zoomedAbove) return CENTRE
  const pan = zoomAround(tap, tap, { x: 0, y: 0 }, 1, target)
  return { z: target, ...clampPan(pan, panBounds(fit, target, w, h)) }
}

/**
 * The picture at `p` of its flight: 0 on the thumbnail, 1 at rest. The clip takes on the thumbnail's shape while
 * the picture in it keeps its own.
 */
export function frameAt(
  p: number,
  source: MediaSource,
  fit: MediaRect,
  w: number,
  h: number,
  z: number,
  pan: Offset,
  dy: number,
): MediaFrame {
  'worklet'
  const fitWidth = Math.max(1, fit.width)
  const fitHeight = Math.max(1, fit.height)
  const restScale = z * dismissShrink(dy, h)
  const cx = lerp(source.x + source.width / 2, w / 2 + pan.x, p)
  const cy = lerp(source.y + source.height / 2, h / 2 + pan.y + dy, p)
  const scale = lerp(coverScale(source, fit), restScale, p)
  const sx = Math.max(1, lerp(source.width, fitWidth * restScale, p)) / fitWidth
  const sy = Math.max(1, lerp(source.height, fitHeight * restScale, p)) / fitHeight
  const radius = lerp(source.radius, 0, clamp(p, 0, 1)) / Math.sqrt(sx * sy)
  return { tx: cx - w / 2, ty: cy - h / 2, sx, sy, ix: scale / sx, iy: scale / sy, radius }
}

/** Whether more than half of it shows, on either side. */
export function rectOnScreen(rect: MediaRect | null | undefined, w: number, h: number): boolean {
  'worklet'
  if (!rect || !(rect.width > 0) || !(rect.height > 0)) return false
  const width = Math.min(rect.x + rect.width, w) - Math.max(rect.x, 0)
  const height = Math.min(rect.y + rect.height, h) - Math.max(rect.y, 0)
  return width > rect.width / 2 && height > rect.height / 2
}

/** From the window into a layer that begins at `origin`. */
export function toLocal({ x, y, width, height }: MediaRect, origin: Offset): MediaRect {
  'worklet'
  return { x: x - origin.x, y: y - origin.y, width, height }
}
