/**
 * Pure decisions of gestures and shared animation shapes.
 * Distances in layout units, speeds in units per second (down and right positive), times in ms.
 */

export const threshold = {
  longPressMs: 400,
  recordHoldMs: 150,
  dragStart: 24,
  swipeReplyStart: 10,
  swipeReplyShow: 10,
  swipeReplyTrigger: 40,
  swipeReplyMax: 80,
  listSwipeAction: 0.45,
  sheetDismissDistance: 50,
  sheetDismissVelocity: 1200,
  sheetReturnVelocity: 300,
  toastDismissDistance: 20,
  toastDismissVelocity: 500,
  imageDismissFraction: 1 / 6,
  recordCancelShare: 0.35,
  recordCancelMax: 140,
  recordLock: 57,
  scrollDownButton: 100,
  pullTrigger: 64,
  ringSlideAct: 72,
  ringSlideVelocity: 1100,
  ringTapSlop: 16,
  ringTapMaxMs: 2000,
  ringReleaseTapTravel: 28,
  ringReleaseTapMs: 450,
} as const

/** Opacity of the black layer, by what it lies behind. */
export const dimAmount = { menu: 0.25, sheet: 0.55, dialog: 0.55, scrim: 0.32 } as const

/** Length of the hold that ends every row move, about one frame. */
export const LAND_HOLD_MS = 16

/** A curve that stands at its end from the first frame. */
export function atTarget(_progress: number): number {
  'worklet'
  return 1
}

export function clamp(value: number, low: number, high: number): number {
  'worklet'
  return Math.min(high, Math.max(low, value))
}

export function lerp(a: number, b: number, t: number): number {
  'worklet'
  return a + (b - a) * t
}

/** Beyond `limit` the distance meets resistance and never gets past `limit + max`. */
export function rubberBand(distance: number, limit: number, max: number, resistance = 0.55): number {
  'worklet'
  const over = Math.abs(distance) - limit
  if (over <= 0) return distance
  const sign = distance < 0 ? -1 : 1
  return sign * (limit + max * (1 - 1 / ((over * resistance) / max + 1)))
}

/** Whether a released sheet or panel closes; an upward fling always keeps it. */
export function sheetShouldDismiss(offset: number, velocity: number): boolean {
  'worklet'
  if (velocity <= -threshold.sheetReturnVelocity) return false
  if (velocity >= threshold.sheetDismissVelocity) return true
  return offset >= threshold.sheetDismissDistance
}

/** Duration of the rest of a close, in proportion to the way still to go. */
export function sheetCloseMs(offset: number, height: number): number {
  'worklet'
  if (height <= 0) return 250
  return Math.round(Math.max(150, 250 * (1 - clamp(offset / height, 0, 1))))
}

/** Duration of a close after a drag: a quick fling carries on, though never faster than this. */
export function flingCloseMs(offset: number, height: number, velocity: number): number {
  'worklet'
  const flingMs = velocity > 0 ? Math.round(((height - offset) / velocity) * 1000) : Infinity
  return Math.max(120, Math.min(sheetCloseMs(offset, height), flingMs))
}

/** Whether a released slide of the incoming-call button acts. */
export function ringSlideActs(travel: number, velocity: number): boolean {
  'worklet'
  return -travel >= threshold.ringSlideAct || velocity < -threshold.ringSlideVelocity
}

/** Whether a release on the incoming-call button counts as a tap. */
export function ringReleaseActs(largestTravel: number, pressMs: number): boolean {
  'worklet'
  return (
    largestTravel < threshold.ringReleaseTapTravel && pressMs >= 0 && pressMs <= threshold.ringReleaseTapMs
  )
}

export function toastShouldDismiss(travel: number, velocity: number): boolean {
  'worklet'
  return travel <= -threshold.toastDismissDistance || velocity <= -threshold.toastDismissVelocity
}

/** Items beyond the cap start together with the cap-th. */
export function staggerDelay(index: number, step = 16, base = 20, cap = 8): number {
  'worklet'
  return base + step * Math.min(Math.max(0, index), cap)
}

export function staggerProgress(
  elapsed: number,
  index: number,
  duration = 180,
  step = 16,
  base = 20,
  cap = 8,
): number {
  'worklet'
  return clamp((elapsed - staggerDelay(index, step, base, cap)) / duration, 0, 1)
}

/** Time until the last of `count` items has finished. */
export function staggerTotalMs(count: number, duration = 180, step = 16, base = 20, cap = 8): number {
  'worklet'
  return staggerDelay(Math.max(0, count - 1), step, base, cap) + duration
}
