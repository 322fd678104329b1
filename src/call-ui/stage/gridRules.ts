/*
 * Turns a number of tiles and an area into rectangles, either as an even grid or as one big tile
 * with a strip of the others. Both ways first take the outer padding off, then choose their shape
 * by whether the room left is wider than high. The rectangles come in the order of the people, so
 * callers can match them by index. The returned height includes the padding and may exceed the
 * given height, in which case the content has to scroll.
 */
import type { CallSlot, Rect } from './stageTypes'

const GRID = { pad: 12, gap: 10, padTop: 8, padBottom: 12, rowH: 170, minH: 120 }
/** The others beside or below a focused tile. */
const STRIP = { height: 132, width: 150, share: 0.3, perRow: 3, leastTile: 72, tileShape: 0.75 }
/** The share of the height that a focused tile keeps at least. */
const LEAST_BIG = 0.55

const SMALL = { w: 130, h: 110 }

/** The marks at its foot would lie over a face in its middle. */
export const isLowTile = ({ kind, h }: CallSlot): boolean => kind === 'tile' && h < SMALL.h

/** Has no room for a word beside the name. */
export const isSmallTile = (slot: CallSlot): boolean => isLowTile(slot) || slot.w < SMALL.w

export interface Grid {
  rects: Rect[]
  height: number
}

export function gridColumns(count: number, wide: boolean): number {
  if (!wide) return count <= 2 ? 1 : 2
  if (count <= 3) return Math.max(1, count)
  // Four make two rows of two, where three columns would leave one tile alone.
  if (count === 4) return 2
  return count <= 6 ? 3 : 4
}

const usable = (width: number, height: number) => ({
  w: Math.max(0, width - 2 * GRID.pad),
  h: Math.max(0, height - GRID.padTop - GRID.padBottom),
})

/** Rows of equal tiles, each centred, so that a last short row stands in the middle. */
function rowsOf(count: number, columns: number, room: number, top: number, w: number, h: number): Rect[] {
  return Array.from({ length: count }, (_, index) => {
    const row = Math.floor(index / columns)
    const inRow = Math.min(columns, count - row * columns)
    // Only the tiles really in this row count. With 336 of room and tiles 163 wide, a lone last
    // tile starts at 12 + (336 - 163) / 2 = 98.5.
    const left = GRID.pad + (room - inRow * w - (inRow - 1) * GRID.gap) / 2
    return { x: left + (index % columns) * (w + GRID.gap), y: top + row * (h + GRID.gap), w, h }
  })
}

const stacked = (count: number, height: number) => count * height + Math.max(0, count - 1) * GRID.gap

export function gridRects(count: number, width: number, height: number): Grid & { columns: number } {
  if (count <= 0) return { rects: [], height: 0, columns: 1 }
  const room = usable(width, height)
  const columns = gridColumns(count, room.w > room.h)
  const rows = Math.ceil(count / columns)
  const tileW = (room.w - (columns - 1) * GRID.gap) / columns
  const fitted = (room.h - (rows - 1) * GRID.gap) / rows
  // Rows that would fall below `minH` take the fixed `rowH` instead. Nine tiles on 360 x 600 make
  // five rows of 108, so each becomes 170 and the height grows to 910.
  const tileH = fitted >= GRID.minH ? fitted : GRID.rowH
  return {
    rects: rowsOf(count, columns, room.w, GRID.padTop, tileW, tileH),
    height: GRID.padTop + stacked(rows, tileH) + GRID.padBottom,
    columns,
  }
}

/** One big tile, and the others in a strip: at its side on a wide screen, else below. */
export function focusRects(count: number, focus: number, width: number, height: number): Grid {
  if (count <= 0) return { rects: [], height: 0 }
  const room = usable(width, height)
  const others = count - 1
  const { big, strip, content } = room.w > room.h ? besides(others, room) : below(others, room)
  // The strip lacks the focused tile, so putting it back at `focus` keeps each index on its own
  // person.
  const rects = [...strip.slice(0, focus), big, ...strip.slice(focus)]
  return { rects, height: GRID.padTop + content + GRID.padBottom }
}

interface Focused {
  big: Rect
  strip: Rect[]
  content: number
}

function besides(others: number, room: { w: number; h: number }): Focused {
  const stripW = others ? Math.min(STRIP.width, STRIP.share * room.w) : 0
  const bigW = others ? room.w - stripW - GRID.gap : room.w
  // With no others this divides by zero, but the result goes unused: the strip is empty and
  // `content` takes the room's height.
  const fitted = (room.h - (others - 1) * GRID.gap) / others
  // Five others in a height of 340 would get 60 each, so they stay at 72 and the strip runs to
  // 400.
  const tileH = Math.max(STRIP.leastTile, Math.min(STRIP.tileShape * stripW, fitted))
  const strip = Array.from({ length: others }, (_, place) => ({
    x: GRID.pad + room.w - stripW,
    y: GRID.padTop + place * (tileH + GRID.gap),
    w: stripW,
    h: tileH,
  }))
  return {
    big: { x: GRID.pad, y: GRID.padTop, w: bigW, h: room.h },
    strip,
    content: others ? Math.max(room.h, stacked(others, tileH)) : room.h,
  }
}

function below(others: number, room: { w: number; h: number }): Focused {
  const stripH = stacked(Math.ceil(others / STRIP.perRow), STRIP.height)
  // Four others on 360 x 600 need 274 for two rows, which would leave 296; the big tile keeps 0.55
  // * 580 = 319 and the content overflows.
  const bigH = others ? Math.max(LEAST_BIG * room.h, room.h - stripH - GRID.gap) : room.h
  const tileW = (room.w - (STRIP.perRow - 1) * GRID.gap) / STRIP.perRow
  const top = GRID.padTop + bigH + GRID.gap
  return {
    big: { x: GRID.pad, y: GRID.padTop, w: room.w, h: bigH },
    strip: rowsOf(others, STRIP.perRow, room.w, top, tileW, STRIP.height),
    content: others ? bigH + GRID.gap + stripH : bigH,
  }
}
