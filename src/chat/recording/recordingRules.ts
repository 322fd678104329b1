import { minutesText } from '@/i18n/format'
import { clamp, threshold } from '@/ui/motion/motionRules'

// Numbers of their own, because a worklet copies whatever object it reads from.
const { recordCancelMax, recordCancelShare, recordLock } = threshold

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

const RECORD_LOCK_SLIDE = 0.7
const RECORD_HINT_SLIDE = 0.75
const RECORD_RING_RADIUS = (RECORD_CIRCLE / 2) * (RECORD_RING_REST + RECORD_RING_GROW)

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
export const recordClock = (seconds: number): string => minutesText(Math.max(0, Math.floor(seconds)))
