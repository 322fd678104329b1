import { clamp, rubberBand, threshold } from '@/ui/motion/motionRules'

// Numbers of their own, because a worklet copies whatever object it reads from.
const { scrollDownButton, swipeReplyShow, swipeReplyTrigger } = threshold

/** In px: a bubble follows the finger so far one to one, and then so much further at most. */
export const SWIPE_BAND_START = 56
export const SWIPE_BAND_MAX = 34

export const HIGHLIGHT_TTL_MS = 2500
export const HIGHLIGHT_DELAY_MS = 350
export const JUMP_SETTLE_MS = 1200
/** Only rows this near to the newest one go with an animation. */
const ROW_EXIT_WINDOW = 40
const SCROLL_DOWN_GONE = 50
const POP_SPREAD_MS = 200

export function swipeReplyOffset(dx: number): number {
  'worklet'
  return dx >= 0 ? 0 : rubberBand(dx, SWIPE_BAND_START, SWIPE_BAND_MAX)
}

export function swipeReplyProgress(offset: number): number {
  'worklet'
  return clamp((Math.abs(offset) - swipeReplyShow) / (swipeReplyTrigger - swipeReplyShow), 0, 1)
}

export function swipeReplyReached(offset: number): boolean {
  'worklet'
  return Math.abs(offset) >= swipeReplyTrigger
}

/** The emoji nearest to the finger, at `pivot` of the bar's width, pops up first. */
export function reactionPopDelay(index: number, count: number, pivot: number): number {
  'worklet'
  if (count <= 0) return 0
  return Math.round(POP_SPREAD_MS * Math.abs((index + 0.5) / count - clamp(pivot, 0, 1)))
}

/** The emoji of the bar under the finger, -1 for none; a little above or below still counts. */
export function reactionIndexAt(
  x: number,
  y: number,
  barX: number,
  barY: number,
  barWidth: number,
  barHeight: number,
  count: number,
  slop = 28,
): number {
  'worklet'
  if (count <= 0 || barWidth <= 0 || barHeight <= 0) return -1
  if (y < barY - slop || y > barY + barHeight + slop) return -1
  if (x < barX || x > barX + barWidth) return -1
  return clamp(Math.floor(((x - barX) / barWidth) * count), 0, count - 1)
}

/** Comes later than it goes, so that a list resting in between does not make it flicker. */
export function scrollDownVisible(offset: number, wasVisible: boolean): boolean {
  'worklet'
  return offset > (wasVisible ? SCROLL_DOWN_GONE : scrollDownButton)
}

/** When a row flashes that was jumped to `age` ms ago; null for too long ago. */
export function highlightDelay(age: number): number | null {
  return age >= 0 && age <= HIGHLIGHT_TTL_MS ? Math.max(0, HIGHLIGHT_DELAY_MS - age) : null
}

export const rowMayExit = (index: number): boolean => index >= 0 && index < ROW_EXIT_WINDOW

export const rollDirection = (previous: number, next: number): 1 | -1 | 0 => {
  if (next === previous) return 0
  return next > previous ? 1 : -1
}
