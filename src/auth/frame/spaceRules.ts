/** The language switch, below the top edge; an object floats under it. */
export const LANG_SWITCH_TOP = 10
export const LANG_SWITCH_H = 32

export const SPACE_OBJECT_DP = 56
export const SPACE_POP_MS = 1100
const MARGIN = 6
const SPACE_DRIFT_UP = 16
const SPACE_SPILL = 8

export type SpaceCorner = 'tl' | 'tr' | 'bl' | 'br'

export const spacePopDelay = (i: number): number => 250 + 70 * i

/** Each object starts at another point of its path, so that no two drift in step. */
export const spacePhase = (i: number, seconds: number): number => ((i * 1.7) % seconds) / seconds

/** x and y in dp, r in degrees, at the given share of the path; it ends where it begins. */
const PATH = [
  { until: 0, x: 0, y: 0, r: -7 },
  { until: 0.33, x: 10, y: -16, r: 6 },
  { until: 0.66, x: -8, y: -6, r: -2 },
  { until: 1, x: 0, y: 0, r: -7 },
] as const

export function driftAt(progress: number): { x: number; y: number; r: number } {
  'worklet'
  const q = progress - Math.floor(progress)
  const leg = q < PATH[1].until ? 1 : q < PATH[2].until ? 2 : 3
  const from = PATH[(leg - 1) as 0 | 1 | 2]
  const to = PATH[leg]
  const e = 0.5 - 0.5 * Math.cos((Math.PI * (q - from.until)) / (to.until - from.until))
  return {
    x: from.x + (to.x - from.x) * e,
    y: from.y + (to.y - from.y) * e,
    r: from.r + (to.r - from.r) * e,
  }
}

/** Where an object is placed, with room for its drift. */
export function spacePlace(
  corner: SpaceCorner,
  insets: { top: number; bottom: number },
  langSwitch: boolean,
) {
  const top = insets.top + MARGIN + SPACE_DRIFT_UP + SPACE_SPILL
  const bottom = insets.bottom + MARGIN + SPACE_SPILL
  switch (corner) {
    case 'tl':
      return { top, left: '4%' } as const
    case 'tr':
      return { top: langSwitch ? top + LANG_SWITCH_TOP + LANG_SWITCH_H : top, right: '4%' } as const
    case 'bl':
      return { bottom, left: '5%' } as const
    default:
      return { bottom: Math.max(20, bottom), right: '5%' } as const
  }
}
