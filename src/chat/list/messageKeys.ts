import { parseUtc } from '@/i18n/format'
import type { Message } from '@/messaging/messages/records'

/** More new rows than this at once slide in as one list, not each by itself. */
export const FRESH_BURST_MAX = 6

const MARK_LIFE_MS = 900
const CLOCK_DIFFERENCE_MS = 2 * 60_000

export function isPendingRow(row: Pick<Message, 'id' | 'tempId' | 'sending' | 'failed'>): boolean {
  return !!row.tempId && (!!row.sending || !!row.failed || row.id <= 0)
}

function baseKey(row: Message): string {
  if (row.clientId) return `c${row.senderId}:${row.clientId}`
  return row.tempId ? `t${row.tempId}` : `i${row.id}`
}

function sameMessage(a: Message, b: Message): boolean {
  return (
    a.senderId === b.senderId &&
    a.type === b.type &&
    (a.content ?? '') === (b.content ?? '') &&
    (a.fileUrl ?? null) === (b.fileUrl ?? null)
  )
}

/** An old message that happens to say the same is no copy of one that waits to go out. */
function isNewEnough(row: Message, pending: Message): boolean {
  const time = parseUtc(row.createdAt)?.getTime() ?? Infinity
  const since = parseUtc(pending.createdAt)?.getTime() ?? -Infinity
  return time >= since - CLOCK_DIFFERENCE_MS
}

/** Leaves out the service's copy of a row that still stands as pending. Oldest row first. */
export function dropPendingTwins(rows: Message[], shown: (id: number) => boolean = () => false): Message[] {
  const pending = rows.filter((row) => isPendingRow(row) && !row.final)
  const twins = new Set<Message>()
  for (const local of pending) {
    const twin = rows.findLast(
      (row) =>
        row.id > 0 &&
        !row.clientId &&
        !isPendingRow(row) &&
        sameMessage(row, local) &&
        isNewEnough(row, local) &&
        !twins.has(row) &&
        !shown(row.id),
    )
    if (twin) twins.add(twin)
  }
  return twins.size ? rows.filter((row) => !twins.has(row)) : rows
}

export interface MessageKeyer {
  /** Newest row first; once for each new list, before `keyOf` is asked about it. */
  update(rows: readonly Message[]): void
  keyOf(row: Message): string
  has(id: number): boolean
}

/** Gives the row that a person sent and the one that the service made of it one key. */
export function createMessageKeyer(): MessageKeyer {
  const byId = new Map<number, string>()
  const byRow = new WeakMap<Message, string>()
  let pending = new Map<string, Message>()

  return {
    update(rows) {
      const used = new Set<string>()
      const nowPending = new Map<string, Message>()
      let gone: [string, Message][] | null = null

      /** The key of the local row whose place this one takes. */
      const inheritedKey = (row: Message): string | undefined => {
        if (!gone) {
          const still = new Set(rows.filter(isPendingRow).map(baseKey))
          gone = [...pending].filter(([key]) => !still.has(key))
        }
        const index = gone.findIndex(([, local]) => sameMessage(local, row))
        return index < 0 ? undefined : gone.splice(index, 1)[0]?.[0]
      }

      for (const row of rows) {
        const isPending = isPendingRow(row)
        let key = row.id > 0 ? byId.get(row.id) : undefined
        if (!key && !isPending && !row.clientId && row.id > 0 && pending.size) key = inheritedKey(row)
        key ??= baseKey(row)
        if (used.has(key)) key += `#${row.id}`
        used.add(key)
        if (row.id <= 0) byRow.set(row, key)
        else if (byId.get(row.id) !== key) byId.set(row.id, key)
        if (isPending) nowPending.set(key, row)
      }
      pending = nowPending
    },

    keyOf: (row) => byRow.get(row) ?? (row.id > 0 ? byId.get(row.id) : undefined) ?? baseKey(row),

    has: (id) => byId.has(id),
  }
}

export interface FreshResult {
  /** Newest first. */
  fresh: string[]
  removed: number
}

export interface FreshTracker {
  update(keys: readonly string[], isPending?: (key: string) => boolean): FreshResult
}

/** Finds the rows that came at the newest end since the last list. */
export function createFreshTracker(): FreshTracker {
  let known: Set<string> | null = null

  return {
    update(keys, isPending = () => false) {
      const before = known
      if (!before) {
        if (keys.length) known = new Set(keys)
        return { fresh: [], removed: 0 }
      }
      const now = new Set(keys)
      known = now
      let removed = 0
      for (const key of before) if (!now.has(key)) removed += 1
      const wasReplaced = before.size > 0 && removed === before.size
      // Pending rows are passed over: a row of the service sorts below them and is new all the same.
      const anchor = keys.findIndex((key) => before.has(key) && !isPending(key))
      const newest = wasReplaced ? [] : anchor < 0 ? keys : keys.slice(0, anchor)
      const fresh = newest.filter((key) => !before.has(key))
      return { fresh: fresh.length > FRESH_BURST_MAX ? [] : fresh, removed }
    },
  }
}

const marks = new Map<string, { kind: string; at: number }>()

/** Tells the cells of these rows, once they are made, how to come in. */
export function markFresh(keys: readonly string[], kind: string, at = Date.now()): void {
  for (const [key, mark] of marks) if (at - mark.at > MARK_LIFE_MS) marks.delete(key)
  for (const key of keys) marks.set(key, { kind, at })
}

export function freshKindOf(key: string, now = Date.now()): string | undefined {
  const mark = marks.get(key)
  if (mark && now - mark.at > MARK_LIFE_MS) marks.delete(key)
  return marks.get(key)?.kind
}
