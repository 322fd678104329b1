export const GLIDE_MS = 180

export type Keys = readonly string[]

/** The heights that a list's cells were last measured with. */
export interface HeightBook {
  note: (key: string, height: number) => void
  /** A cell that was never measured is taken to be as high as the others. */
  of: (key: string) => number
}

export function makeHeightBook(): HeightBook {
  const heights = new Map<string, number>()
  let typical = 0
  return {
    note: (key, height) => {
      if (height <= 0) return
      heights.set(key, height)
      typical = height
    },
    of: (key) => heights.get(key) ?? typical,
  }
}

/** A change of order, for the cells that it moves. */
export interface Moves {
  /** 0 before the first change. */
  seq: number
  /** By key, how far below its new place a cell was; negative when it was above. */
  shifts: ReadonlyMap<string, number>
  /** No cell comes from further away than this. */
  limit: number
  heights: HeightBook
}

/** What the latest change of order means for one cell. */
export interface CellMove {
  seq: number
  shift: number
  limit: number
}

export const sameOrder = (a: Keys, b: Keys): boolean =>
  a === b || (a.length === b.length && a.every((key, place) => key === b[place]))

function topsOf(keys: Keys, heightOf: HeightBook['of']): Map<string, number> {
  let top = 0
  const tops = new Map<string, number>()
  for (const key of keys) {
    tops.set(key, top)
    top += heightOf(key)
  }
  return tops
}

/** Keys that are new come without a shift. */
export function reorderShifts(before: Keys, after: Keys, heightOf: HeightBook['of']): Map<string, number> {
  const shifts = new Map<string, number>()
  if (before === after) return shifts
  const oldTops = topsOf(before, heightOf)
  for (const [key, top] of topsOf(after, heightOf)) {
    const shift = (oldTops.get(key) ?? top) - top
    if (shift !== 0) shifts.set(key, shift)
  }
  return shifts
}

/** The fixed offset of a cell after one more move. */
export const moveOffset = (outer: number, shift: number, limit: number): number =>
  limit > 0 ? outer + Math.min(limit, Math.max(-limit, shift)) : outer

/** What takes a fixed offset back; never -0, which would count as a change. */
export const restingInner = (outer: number): number => (outer === 0 ? 0 : -outer)

/** A layer that is moved away from its content must still take the touches meant for it. */
export function restingSlop(outer: number): { top: number; bottom: number } | undefined {
  if (outer === 0) return undefined
  return outer > 0 ? { top: Math.ceil(outer), bottom: 0 } : { top: 0, bottom: Math.ceil(-outer) }
}
