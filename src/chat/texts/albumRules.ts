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
