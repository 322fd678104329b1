import { isRecord, parseJson, readId } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { tokenIssuedAt } from './sessionToken'

export const MAX_ACCOUNTS = 5
export const RENEW_AFTER_MS = 7 * 24 * 60 * 60 * 1000

/** The accounts held on this device. Every change gives a new value; no change gives the same one. */
export interface AccountIndex {
  readonly active: number | null
  /** In the order in which they were added. */
  readonly ids: readonly number[]
  /** Epoch ms of the last time each was brought to the front. */
  readonly used: Readonly<Record<number, number>>
}

export const EMPTY_INDEX: AccountIndex = Object.freeze({
  active: null,
  ids: Object.freeze([]),
  used: Object.freeze({}),
})

export class AccountsFullError extends Error {
  constructor() {
    super('accounts_full')
  }
}

/** null when the text holds no index at all; single bad entries are left out. */
export function parseIndex(text: string | null): AccountIndex | null {
  const stored = parseJson(text)
  if (!isRecord(stored) || !Array.isArray(stored.ids)) return null
  const ids = [...new Set(stored.ids.map(readId).filter(Boolean))].slice(0, MAX_ACCOUNTS)
  const used: Record<number, number> = {}
  for (const [id, at] of Object.entries(isRecord(stored.used) ? stored.used : {})) {
    if (ids.includes(Number(id)) && typeof at === 'number' && Number.isFinite(at)) used[Number(id)] = at
  }
  const active = Number(stored.active)
  return { active: ids.includes(active) ? active : null, ids, used }
}

export function serializeIndex({ active, ids, used }: AccountIndex): string {
  return JSON.stringify({ v: 1, active, ids, used })
}

export function addAccount(
  index: AccountIndex,
  id: number,
  now: number,
): { index: AccountIndex; added: boolean } | { index: AccountIndex; refused: 'full' } {
  if (index.ids.includes(id)) return { index: activateAccount(index, id, now), added: false }
  if (!canAddAccount(index)) return { index, refused: 'full' }
  return {
    index: { active: id, ids: [...index.ids, id], used: { ...index.used, [id]: now } },
    added: true,
  }
}

export function activateAccount(index: AccountIndex, id: number | null, now: number): AccountIndex {
  if (id === null) return index.active === null ? index : { ...index, active: null }
  if (!index.ids.includes(id)) return index
  return { ...index, active: id, used: { ...index.used, [id]: now } }
}

export function removeFromIndex(index: AccountIndex, id: number): AccountIndex {
  if (!index.ids.includes(id)) return index
  const used = { ...index.used }
  delete used[id]
  return {
    active: index.active === id ? null : index.active,
    ids: index.ids.filter((held) => held !== id),
    used,
  }
}

/** What two windows of the app, which both began with `base`, have made of it together. */
export function mergeIndexes(base: AccountIndex, mine: AccountIndex, theirs: AccountIndex): AccountIndex {
  if (serializeIndex(base) === serializeIndex(theirs)) return mine
  const added = mine.ids.filter((id) => !base.ids.includes(id))
  const kept = theirs.ids.filter((id) => mine.ids.includes(id) || !base.ids.includes(id))
  const ids = [...new Set([...kept, ...added])].slice(0, MAX_ACCOUNTS)
  const used = Object.entries({ ...theirs.used, ...mine.used }).filter(([id]) => ids.includes(Number(id)))
  const active = mine.active === base.active ? theirs.active : mine.active
  return {
    active: active !== null && ids.includes(active) ? active : null,
    ids,
    used: Object.fromEntries(used),
  }
}

export function mostRecent(index: AccountIndex, skip?: number | null): number | null {
  let best: number | null = null
  let bestAt = -Infinity
  for (const id of index.ids) {
    const at = index.used[id] ?? 0
    if (id === skip || at < bestAt) continue
    best = id
    bestAt = at
  }
  return best
}

export function canAddAccount(index: AccountIndex): boolean {
  return index.ids.length < MAX_ACCOUNTS
}

export function needsRenewal(token: unknown, now: number): boolean {
  const issued = tokenIssuedAt(token)
  return issued === null || now - issued >= RENEW_AFTER_MS
}

type LaunchPlan = { kind: 'here' } | { kind: 'switch'; to: number } | { kind: 'drop' }

/** What to do about a tapped notice that names an account. */
export function launchPlan(account: unknown, active: number | null, held: readonly number[]): LaunchPlan {
  const to = Number(account) || 0
  if (to <= 0 || to === active) return { kind: 'here' }
  return held.includes(to) ? { kind: 'switch', to } : { kind: 'drop' }
}

/** Isolated, so that a name in either script keeps its own direction inside a sentence. */
export function accountName(
  account?: { displayName?: string | null; username?: string | null } | null,
): string {
  const name = account?.displayName?.trim() || (account?.username ? `@${account.username}` : '')
  return name && isolate(name)
}
