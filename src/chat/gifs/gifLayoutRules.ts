import type { GifItem } from '@/core/protocol'
import { sizeOf } from './gifListRules'

export const GIF_GAP = 6
const MIN_COLUMN = 60
const MIN_CELL = 40
/** A cell's greatest height, in column widths. */
const MAX_RATIO = 2.2

export interface GifPlace {
  it: GifItem
  x: number
  y: number
  w: number
  h: number
}

/** Columns of one width; each item goes to the shortest. */
export function gifLayout(items: readonly GifItem[], width: number): { cells: GifPlace[]; height: number } {
  const columns = width < 360 ? 2 : 3
  const w = Math.max(MIN_COLUMN, (width - GIF_GAP * (columns - 1)) / columns)
  const filled = new Array<number>(columns).fill(0)
  const cells = items.map((it) => {
    const natural = Math.round((w * (sizeOf(it.h) || 1)) / (sizeOf(it.w) || 1))
    const h = Math.max(MIN_CELL, Math.min(natural, w * MAX_RATIO))
    const y = Math.min(...filled)
    const column = filled.indexOf(y)
    filled[column] = y + h + GIF_GAP
    return { it, x: column * (w + GIF_GAP), y, w, h }
  })
  return { cells, height: Math.max(...filled) }
}
