/** Boxes and points are in window coordinates; the drawing has units of its own, 850 to its side. */
export interface Box {
  x: number
  y: number
  width: number
  height: number
}

export interface Point {
  x: number
  y: number
}

/** What the focused field's password input shows; null in fields without one. */
export type Secret = 'hidden' | 'shown' | null

export type MascotMode = 'look' | 'peek' | 'cover'

export interface Look {
  /** Shift of both eyes, in drawing units. */
  ex: number
  ey: number
  /** Sideways shift of the head, in dp, and its tilt, in degrees. */
  hx: number
  hr: number
}

export const CENTER: Look = { ex: 0, ey: 0, hx: 0, hr: 0 }

export const MAX_EYE_X = 36
export const MAX_EYE_Y = 28
export const MAX_HEAD_X = 5
export const MAX_HEAD_DEG = 6
export const LOOK_REACH = 240
export const CARET_LOOK_DY = 120
export const FIELD_ICON_W = 48
export const FIELD_PAD = 14
export const CARET_CHAR_W = 8

export const PAW_HIDDEN = 430
export const PAW_PEEK = 150
export const EYE_SQUINT = 0.12
export const PAW_TILT = 9

export const MASCOT_SIZE = 118
export const VIEW = { x: 200, y: 200, size: 850 }

export const FLOAT_DP = 8
export const FLOAT_MS = 5500
export const BLINK_PERIOD_MS = 5200
export const BLINK_SHUT_MS = 130
export const BLINK_OPEN_MS = 234
export const BLINK_SCALE = 0.1
export const GLANCE_EVERY_MS = [3200, 6200] as const
export const GLANCE_HOLD_MS = 1100
const GLANCE_REACH = 300

export function mascotMode(focused: boolean, secret: Secret): MascotMode {
  if (!focused || !secret) return 'look'
  return secret === 'hidden' ? 'cover' : 'peek'
}

const lookAlong = (ux: number, uy: number): Look => ({
  ex: ux * MAX_EYE_X,
  ey: uy * MAX_EYE_Y,
  hx: ux * MAX_HEAD_X,
  hr: ux * MAX_HEAD_DEG,
})

/** Looks in the direction of (dx, dy), as far as a thing at that distance asks for. */
function lookTowards(dx: number, dy: number, distance: number): Look {
  const length = Math.hypot(dx, dy)
  if (!(length > 0)) return CENTER
  const strength = Math.min(1, distance / LOOK_REACH)
  return lookAlong((dx / length) * strength, (dy / length) * strength)
}

export const lookVector = (dx: number, dy: number): Look => lookTowards(dx, dy, Math.hypot(dx, dy))

/** Where the caret stands after n characters, estimated: the platform does not tell. */
export function caretPoint(field: Box, n: number, iconLeft: boolean): Point {
  const start = field.x + (iconLeft ? FIELD_ICON_W : FIELD_PAD)
  const span = Math.max(0, field.width - FIELD_ICON_W - FIELD_PAD)
  return { x: start + Math.min(span, Math.max(0, n) * CARET_CHAR_W), y: field.y + field.height / 2 }
}

export function lookAtCaret(mascot: Box, field: Box, n: number, iconLeft: boolean): Look {
  const caret = caretPoint(field, n, iconLeft)
  const dx = caret.x - (mascot.x + mascot.width / 2)
  const dy = caret.y - (mascot.y + mascot.height / 2)
  // A field far below would hold the eyes straight down; taken as nearer, typing still turns them.
  return lookTowards(dx, Math.min(dy, CARET_LOOK_DY), Math.hypot(dx, dy))
}

export const glanceLook = (side: -1 | 1, heightShare: number, size: number): Look =>
  lookVector(side * GLANCE_REACH, size * (heightShare - 0.5))

export function glanceWait(random: number): number {
  const [shortest, longest] = GLANCE_EVERY_MS
  return shortest + random * (longest - shortest)
}

/** The way down of a paw that is tilted by so many degrees. */
export function pawShift(degrees: number, length: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: -Math.sin(angle) * length, y: Math.cos(angle) * length }
}

export interface Pose {
  /** How far each paw is slid down. */
  pawL: number
  pawR: number
  pawsShown: boolean
  /** Vertical scale of each eye. */
  eyeL: number
  eyeR: number
}

const POSES: Record<MascotMode, Pose> = {
  cover: { pawL: 0, pawR: 0, pawsShown: true, eyeL: EYE_SQUINT, eyeR: EYE_SQUINT },
  peek: { pawL: 0, pawR: PAW_PEEK, pawsShown: true, eyeL: EYE_SQUINT, eyeR: 1 },
  look: { pawL: PAW_HIDDEN, pawR: PAW_HIDDEN, pawsShown: false, eyeL: 1, eyeR: 1 },
}

export const pawsFor = (mode: MascotMode): Pose => POSES[mode]

/** A point of the drawing as a transform origin of the box that shows it. */
export function originOf(point: Point): string {
  const share = (value: number, start: number) => (((value - start) / VIEW.size) * 100).toFixed(2)
  return `${share(point.x, VIEW.x)}% ${share(point.y, VIEW.y)}%`
}

const LOOK_PARTS = ['ex', 'ey', 'hx', 'hr'] as const

export function sameLook(a: Look | null, b: Look | null): boolean {
  if (!a || !b) return a === b
  return LOOK_PARTS.every((part) => Math.abs(a[part] - b[part]) < 0.01)
}
