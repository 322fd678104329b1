export interface TileRect {
  x: number
  y: number
  w: number
  h: number
}

export interface AlbumLayout {
  tiles: TileRect[]
  height: number
}

/** Width of the grid for which the row heights are given. */
const PLAN_WIDTH = 320

/** Rows of the grid: how many tiles, and how high. */
function planRows(count: number): [tiles: number, height: number][] {
  if (count <= 0) return []
  if (count === 1) return [[1, 230]]
  if (count === 2) return [[2, 170]]
  if (count === 3) return [[1, 170], [2, 130]] // prettier-ignore
  if (count === 4) return [[2, 130], [2, 130]] // prettier-ignore
  const plan: [number, number][] = [[2, 130]]
  for (let left = count - 2; left > 0; left -= 3) plan.push([Math.min(3, left), 100])
  return plan
}

export function albumTiles(count: number, width: number, gap = 2): AlbumLayout {
  const tiles: TileRect[] = []
  let height = 0
  for (const [inRow, planned] of planRows(count)) {
    const y = height && height + gap
    const h = Math.round((planned * width) / PLAN_WIDTH)
    const w = Math.floor((width - gap * (inRow - 1)) / inRow)
    for (let i = 0; i < inRow; i += 1) {
      const x = i * (w + gap)
      // The last tile takes what rounding left over.
      tiles.push({ x, y, w: i === inRow - 1 ? width - x : w, h })
    }
    height = y + h
  }
  return { tiles, height }
}

export function albumWidth(screenWidth: number, withAvatar: boolean): number {
  const room = Math.floor(screenWidth * 0.85) - 24 - (withAvatar ? 40 : 0)
  return Math.min(270, Math.max(160, room))
}
