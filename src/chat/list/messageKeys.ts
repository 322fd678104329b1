import { parseUtc } from '@/i18n/format'
import { isPendingMessage } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { monotonicNow } from '@/platform/device/monotonic'

const MARK_LIFE_MS = 900
const CLOCK_DIFFERENCE_MS = 2 * 60_000

export const isPendingRow = isPendingMessage

function baseKey(row: Message): string {
  if (row.clientId) return `c${row.senderId}:${row.clientId}`
  return row.tempId ? `t${row.tempId}` : `i${row.id}`
}

/** Made by a phone; a number of the service belongs to one message alone. */
const isShared = (key: string) => !key.startsWith('i')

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

/** What two lists do not share: conversations are long, and little of them changes at a time. */
function difference<Item>(before: readonly Item[], after: readonly Item[]): { gone: Item[]; come: Item[] } {
  const most = Math.min(before.length, after.length)
  let first = 0
  while (first < most && before[first] === after[first]) first += 1
  let last = 0
  while (last < most - first && before[before.length - 1 - last] === after[after.length - 1 - last]) last += 1
  return { gone: before.slice(first, before.length - last), come: after.slice(first, after.length - last) }
}

/** Gives the row that a person sent and the one that the service made of it one key. */
export function createMessageKeyer(): MessageKeyer {
  const byId = new Map<number, string>()
  const byLocalRow = new WeakMap<Message, string>()
  const used = new Set<string>()
  let last: readonly Message[] = []
  let pending = new Map<string, Message>()

  const keyOf = (row: Message): string =>
    (row.id > 0 ? byId.get(row.id) : byLocalRow.get(row)) ?? baseKey(row)

  return {
    update(rows) {
      const { gone, come } = difference(last, rows)
      last = rows
      for (const row of gone) used.delete(keyOf(row))
      const nowPending = rows.filter(isPendingRow)
      let left: [string, Message][] | null = null

      /** The key of the local row whose place this one takes. */
      const inheritedKey = (row: Message): string | undefined => {
        if (!left) {
          const still = new Set(nowPending.map(baseKey))
          left = [...pending].filter(([key]) => !still.has(key))
        }
        const index = left.findIndex(([, local]) => sameMessage(local, row))
        return index < 0 ? undefined : left.splice(index, 1)[0]?.[0]
      }

      for (const row of come) {
        let key = row.id > 0 ? byId.get(row.id) : undefined
        if (!key && pending.size && row.id > 0 && !row.clientId && !isPendingRow(row)) key = inheritedKey(row)
        key ??= baseKey(row)
        if (isShared(key)) {
          if (used.has(key)) key += `#${row.id}`
          used.add(key)
        }
        if (row.id > 0) byId.set(row.id, key)
        else byLocalRow.set(row, key)
      }
      pending = new Map(nowPending.map((row) => [keyOf(row), row]))
    },

    keyOf,

    has: (id) => byId.has(id),
  }
}

export interface FreshResult {
  /** Newest first. */
  fresh: string[]
  removed: number
}

interface FreshTracker {
  update(keys: readonly string[], isPending?: (key: string) => boolean): FreshResult
}

/** Finds the rows that came at the newest end since the last list. */
export function createFreshTracker(): FreshTracker {
  let before: readonly string[] | null = null

  return {
    update(keys, isPending = () => false) {
      if (!before) {
        if (keys.length) before = keys
        return { fresh: [], removed: 0 }
      }
      const { gone, come } = difference(before, keys)
      const old = new Set(gone)
      const news = new Set(come.filter((key) => !old.has(key)))
      const removed = gone.length - (come.length - news.size)
      const wasReplaced = before.length > 0 && removed === before.length
      before = keys
      // Pending rows are passed over: a row of the service sorts below them and is new all the same.
      const anchor = keys.findIndex((key) => !news.has(key) && !isPending(key))
      const newest = wasReplaced ? [] : anchor < 0 ? keys : keys.slice(0, anchor)
      const fresh = newest.filter((key) => news.has(key))
      return { fresh, removed }
    },
  }
}

const marks = new Map<string, { kind: string; at: number }>()

/** Tells the cells of these rows, once they are made, how to come in. */
export function markFresh(keys: readonly string[], kind: string, at = monotonicNow()): void {
  for (const [key, mark] of marks) if (at - mark.at > MARK_LIFE_MS) marks.delete(key)
  for (const key of keys) marks.set(key, { kind, at })
}

export function freshKindOf(key: string, now = monotonicNow()): string | undefined {
  const mark = marks.get(key)
  if (mark && now - mark.at > MARK_LIFE_MS) marks.delete(key)
  return marks.get(key)?.kind
}
