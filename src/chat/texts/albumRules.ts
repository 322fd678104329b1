import type { Message } from '@/messaging/messages/records'

/** Pictures and videos sent together, drawn as one message. */
export interface AlbumGroup {
  /** Oldest first, at least two. */
  rows: Message[]
  /** The one that the album is drawn as. */
  shown: Message
  /** Those that the grid shows. */
  tiles: Message[]
}

export interface AlbumRuns {
  /** By the key of the oldest row, at whose place the album stands. */
  lead: Map<string, AlbumGroup>
  /** Keys of the rows that draw nothing. */
  hidden: Set<string>
  byId: Map<number, AlbumGroup>
}

type KeyOf = (row: Message) => string

export function isAlbumMedia(row: Pick<Message, 'albumId' | 'type'>): boolean {
  return !!row.albumId && (row.type === 'image' || row.type === 'video')
}

function groupOf(rows: Message[], held: AlbumGroup | undefined): AlbumGroup {
  const isUnchanged =
    held?.rows.length === rows.length && held.rows.every((row, index) => row === rows[index])
  if (held && isUnchanged) return held
  const living = rows.filter((row) => !row.isDeleted)
  return {
    rows,
    shown: living[0] ?? (rows[0] as Message),
    tiles: living.filter((row) => row.fileUrl),
  }
}

/** Finds the albums of a list, newest row first. Unchanged ones keep their object from `previous`. */
export function albumRuns(rows: readonly Message[], keyOf: KeyOf, previous?: AlbumRuns | null): AlbumRuns {
  const runs: AlbumRuns = { lead: new Map(), hidden: new Set(), byId: new Map() }
  let run: Message[] = []

  const closeRun = () => {
    const [first, ...others] = run
    if (first && others.length > 0) {
      const key = keyOf(first)
      const group = groupOf(run, previous?.lead.get(key))
      runs.lead.set(key, group)
      for (const row of run) runs.byId.set(row.id, group)
      for (const row of others) runs.hidden.add(keyOf(row))
    }
    run = []
  }

  for (let index = rows.length - 1; index >= 0; index -= 1) {
    const row = rows[index]
    if (!row || !isAlbumMedia(row)) {
      closeRun()
      continue
    }
    const [first] = run
    if (first && (first.albumId !== row.albumId || first.senderId !== row.senderId)) closeRun()
    run.push(row)
  }
  closeRun()
  return runs
}

export function createAlbumTracker(): { update(rows: readonly Message[], keyOf: KeyOf): AlbumRuns } {
  let lastRows: readonly Message[] | null = null
  let last: AlbumRuns | null = null
  return {
    update(rows, keyOf) {
      if (!last || rows !== lastRows) last = albumRuns(rows, keyOf, last)
      lastRows = rows
      return last
    },
  }
}

export const albumCaptionRow = (rows: readonly Message[]): Message | undefined =>
  rows.find((row) => row.content && !row.isDeleted)

export const albumStatus = (
  rows: readonly Message[],
): { failed: boolean; sending: boolean; isSeen: boolean } => ({
  failed: rows.some((row) => row.failed),
  sending: rows.some((row) => row.sending),
  isSeen: rows.length > 0 && rows.every((row) => row.isSeen),
})

export const albumSelectIds = (rows: readonly Message[]): number[] =>
  rows.filter((row) => row.id > 0 && !row.sending && !row.failed).map((row) => row.id)

export const allSelected = (selection: ReadonlySet<number>, ids: readonly number[]): boolean =>
  ids.length > 0 && ids.every((id) => selection.has(id))

export function toggleAllInSet(selection: ReadonlySet<number>, ids: readonly number[]): Set<number> {
  const next = new Set(selection)
  const areAll = allSelected(selection, ids)
  for (const id of ids) {
    if (areAll) next.delete(id)
    else next.add(id)
  }
  return next
}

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
