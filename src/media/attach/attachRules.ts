import { clamp } from '@/ui/motion/motionRules'

/** Offsets are those of the panel from the top of its place, in px; speeds in px/s, downwards positive. */

export const HEADER_H = 58
/** How far below its resting place a panel let go slowly still comes back. */
export const CLOSE_PAST = 60
/** A closed panel stands this far below the screen. */
export const BELOW_EDGE = 24

const FLING_CLOSE = 1400
const FLING = 500
const PULL_UP = -300

/** In a low window the bar would cover all that less of the panel shows. */
const LEAST_SHOWN = 320

/** Where the panel rests, with the lower part of its height in sight. */
export const restOf = (height: number): number =>
  Math.max(0, Math.min(Math.round(height * 0.42), height - LEAST_SHOWN))

/** Where a panel that was let go comes to stand: open, at rest or closed. */
export function panelTarget(y: number, speed: number, rest: number): number | 'close' {
  'worklet'
  if ((y > rest + CLOSE_PAST && speed > PULL_UP) || (speed > FLING_CLOSE && y >= rest - 8)) return 'close'
  if (speed < -FLING) return 0
  if (speed > FLING) return rest
  return y < rest / 2 ? 0 : rest
}

/** How dark the screen behind the panel is, from 0 to 1. */
export function panelDim(y: number, rest: number, height: number): number {
  'worklet'
  return 1 - clamp((y - rest) / Math.max(1, height - rest), 0, 1)
}

/** Thumbnails are made in the size in which they show, within reason. */
export const thumbSize = (side: number, density: number): number => clamp(Math.round(side * density), 96, 480)
