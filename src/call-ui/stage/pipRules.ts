import { clamp } from '@/ui/motion/motionRules'
import type { BoxSize, Rect } from './stageTypes'

/** Portrait, until the picture's own shape is known. */
export const DEFAULT_ASPECT = 0.75
/** Top right. */
export const PIP_DEFAULT_CORNER = 1
/** So many seconds ahead a thrown picture looks for its corner. */
const PIP_FLING = 0.15
/** On a screen of `BASE_WIDTH`. */
const PIP_AREA = 15552
const BASE_WIDTH = 360
const PIP_MAX_SHARE = 0.46

/** The small picture has about the same area whatever its shape. */
export function pipSize(screenWidth: number, aspect: number): BoxSize {
  'worklet'
  const shape = aspect > 0 ? clamp(aspect, 0.45, 2.2) : DEFAULT_ASPECT
  const factor = clamp(screenWidth / BASE_WIDTH, 0.9, 1.25)
  const area = PIP_AREA * factor * factor
  const natural = Math.sqrt(area * shape)
  const w = Math.min(natural, Math.floor(screenWidth * PIP_MAX_SHARE))
  return { w: Math.round(w), h: Math.round(Math.sqrt(area / shape) * (w / natural)) }
}

export interface PipMargins {
  side: number
  top: number
  bottom: number
}

/** Top left, top right, bottom left, bottom right. */
export function pipCorners(screen: BoxSize, { w, h }: BoxSize, { side, top, bottom }: PipMargins): Rect[] {
  'worklet'
  const right = Math.max(side, screen.w - side - w)
  const low = Math.max(top, screen.h - bottom - h)
  return [
    { x: side, y: top, w, h },
    { x: right, y: top, w, h },
    { x: side, y: low, w, h },
    { x: right, y: low, w, h },
  ]
}

/** The corner towards which the picture was let go. */
export function nearestCorner(x: number, y: number, vx: number, vy: number, corners: Rect[]): number {
  'worklet'
  const aimX = x + vx * PIP_FLING
  const aimY = y + vy * PIP_FLING
  let best = 0
  let least = Infinity
  corners.forEach((corner, index) => {
    const distance = (corner.x - aimX) ** 2 + (corner.y - aimY) ** 2
    if (distance >= least) return
    best = index
    least = distance
  })
  return best
}

/** The side of the stage that the small picture leaves free at the top. */
export const stageFlipSide = (pipCorner: number): 'left' | 'right' =>
  pipCorner === PIP_DEFAULT_CORNER ? 'left' : 'right'

const WORDS_SIDE = 12

/** How far the words at the foot of the stage keep from its sides: a picture that floats there would cover them. */
export function wordsPlace(pipCorner: number, corners: Rect[], width: number) {
  const [, , left, right] = corners
  return {
    left: WORDS_SIDE + (pipCorner === 2 && left ? left.x + left.w : 0),
    right: WORDS_SIDE + (pipCorner === 3 && right ? width - right.x : 0),
  }
}
