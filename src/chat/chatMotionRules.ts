import { clamp, rubberBand, threshold } from '@/ui/motion/motionRules'

// Numbers of their own, because a worklet copies whatever object it reads from.
const {
  recordCancelMax,
  recordCancelShare,
  recordLock,
  scrollDownButton,
  swipeReplyShow,
  swipeReplyTrigger,
} = threshold

/** In px: a bubble follows the finger so far one to one, and then so much further at most. */
export const SWIPE_BAND_START = 56
export const SWIPE_BAND_MAX = 34

/** Letting go below this slide cancels the recording. */
export const RECORD_CANCEL_SLIDE = 0.45
export const RECORD_CIRCLE = 76
/** Scale of the sound ring at silence, and what the loudest sound adds. */
export const RECORD_RING_REST = 1.05
export const RECORD_RING_GROW = 0.45
export const RECORD_MIN_MS = 1000
export const RECORD_TIP_MAX = 320
/** A tap that meant the send button must not begin a recording. */
export const RECORD_AFTER_SEND_MS = 900

export const HIGHLIGHT_TTL_MS = 2500
export const HIGHLIGHT_DELAY_MS = 350
export const JUMP_SETTLE_MS = 1200
/** Only rows this near to the newest one go with an animation. */
const ROW_EXIT_WINDOW = 40

const RECORD_LOCK_SLIDE = 0.7
const RECORD_HINT_SLIDE = 0.75
const RECORD_RING_RADIUS = (RECORD_CIRCLE / 2) * (RECORD_RING_REST + RECORD_RING_GROW)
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

export function recordCancelDistance(width: number): number {
  'worklet'
  return Math.max(1, Math.min(width * recordCancelShare, recordCancelMax))
}

/** 1 at rest, 0 at the full cancel distance to the left. */
export function recordSlide(dx: number, width: number): number {
  'worklet'
  return clamp(1 + Math.min(0, dx) / recordCancelDistance(width), 0, 1)
}

export function recordLockReached(slide: number, dy: number): boolean {
  'worklet'
  return slide >= RECORD_LOCK_SLIDE && -dy >= recordLock
}

export function recordLockProgress(dy: number): number {
  'worklet'
  return clamp(-dy / recordLock, 0, 1)
}

export function recordRelease(locked: boolean, slide: number): 'keep' | 'cancel' | 'send' {
  'worklet'
  if (locked) return 'keep'
  return slide < RECORD_CANCEL_SLIDE ? 'cancel' : 'send'
}

export function recordSlideHintOpacity(slide: number): number {
  'worklet'
  return clamp((slide - RECORD_CANCEL_SLIDE) / (RECORD_HINT_SLIDE - RECORD_CANCEL_SLIDE), 0, 1)
}

/** Keeps the hint off the sound ring, whose centre lies `distance` from the end of the strip. */
export function recordStripEndInset(distance: number, pad = 6): number {
  return Math.max(0, Math.ceil(RECORD_RING_RADIUS - distance + pad))
}

export function recordEndTip({
  send,
  ms,
  handsFree,
}: {
  send: boolean
  ms: number
  handsFree: boolean
}): 'tooShort' | 'tooShortHold' | null {
  if (!send || ms >= RECORD_MIN_MS) return null
  return handsFree ? 'tooShort' : 'tooShortHold'
}

export function recordTipMaxWidth(width: number, margin = 12): number {
  return Math.max(0, Math.min(RECORD_TIP_MAX, width - 2 * margin))
}

export function recordGestureOn({
  voice,
  recording,
  editing,
  hasText,
}: {
  voice: boolean
  recording: boolean
  editing: boolean
  hasText: boolean
}): boolean {
  return voice && (recording || (!editing && !hasText))
}

export const recordTapAllowed = (now: number, lastSendAt: number): boolean =>
  now - lastSendAt >= RECORD_AFTER_SEND_MS

/** A meter reading in dB as the level that the sound ring shows. */
export function meteringLevel(db: unknown): number {
  if (typeof db !== 'number' || !Number.isFinite(db)) return 0
  const level = clamp((db + 50) / 45, 0, 1)
  return level * level * (3 - 2 * level)
}

/** Minutes and seconds, in Latin digits. */
export function recordClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds))
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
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
