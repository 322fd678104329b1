import { ownWindow } from '@/platform/ownWindow'
import { secrets } from '@/platform/secrets'
import {
  type AccountIndex,
  activateAccount,
  addAccount,
  EMPTY_INDEX,
  mergeIndexes,
  mostRecent,
  parseIndex,
  removeFromIndex,
  serializeIndex,
} from './accountIndex'
import type { User } from './protocol'
import { parseJson } from './unknownValues'
import { readUser } from './userRecord'

export interface StoredSession {
  token: string
  user: User
}

/** `elsewhere`: another window of the app has changed the accounts. */
type AccountsListener = (elsewhere: boolean) => void

/** Of the account in front, where each window may have its own. */
const FRONT_NOTE = 'tavik.front'
const INDEX_KEY = 'tavik.accounts'
const DEVICE_TRUST_KEY = 'tavik.deviceTrust'
// Of the time when the app held a single session.
const OLD_TOKEN_KEY = 'tavik.token'
const OLD_USER_KEY = 'tavik.user'
const TOKEN_PREFIX = 'tavik.t.'
export const tokenKey = (id: number) => `${TOKEN_PREFIX}${id}`
export const userKey = (id: number) => `tavik.u.${id}`

let index: AccountIndex = EMPTY_INDEX
/** As the store held it when this window last saw it. */
let storedIndex: AccountIndex = EMPTY_INDEX
const sessions = new Map<number, StoredSession>()
const listeners = new Set<AccountsListener>()
let loading: Promise<void> | null = null
let lastJob: Promise<unknown> = Promise.resolve()
/** The stored index may hold accounts that memory knows nothing of: nothing may be written over it. */
let indexUnread = false
/** Changes that are on their way into the store. */
let unwritten = 0

function queue<T>(job: () => Promise<T>): Promise<T> {
  const run = lastJob.then(job)
  lastJob = run.catch(() => {})
  return run
}

function write<T>(job: () => Promise<T>): Promise<T> {
  unwritten += 1
  return queue(job).finally(() => {
    unwritten -= 1
  })
}

function changed(elsewhere = false): void {
  for (const listener of [...listeners]) {
    try {
      listener(elsewhere)
    } catch {
      // The others still hear of it.
    }
  }
}

/** null only when there is no entry; one failure is forgiven, a second one rejects. */
async function readEntry(key: string): Promise<string | null> {
  const text = await secrets.get(key).catch(() => secrets.get(key))
  return text || null
}

async function forgetEntry(key: string): Promise<void> {
  await secrets.remove(key).catch(() => secrets.set(key, ''))
}

const parseUser = (text: string | null) => readUser(parseJson(text))

async function readSession(id: number): Promise<StoredSession | null> {
  const [token, text] = await Promise.all([readEntry(tokenKey(id)), readEntry(userKey(id))])
  const user = parseUser(text)
  return token && user?.id === id ? { token, user } : null
}

async function writeSession(id: number, parts: { token?: boolean; user?: boolean }): Promise<void> {
  const session = sessions.get(id)
  if (!session) return
  if (parts.token) await secrets.set(tokenKey(id), session.token)
  if (parts.user) await secrets.set(userKey(id), JSON.stringify(session.user))
}

/** Another window of the app may have changed the accounts too. */
async function mergeStored(): Promise<void> {
  const stored = parseIndex(await readEntry(INDEX_KEY))
  if (!stored) return
  index = mergeIndexes(storedIndex, index, stored)
  storedIndex = stored
}

async function writeIndex(): Promise<void> {
  if (indexUnread) throw new Error('The stored accounts could not be read')
  await mergeStored()
  storedIndex = index
  await secrets.set(INDEX_KEY, serializeIndex(index))
}

async function writeAccount(id: number): Promise<void> {
  if (!sessions.has(id)) return
  if (indexUnread) throw new Error('The stored accounts could not be read')
  await writeSession(id, { token: true, user: true })
  await writeIndex()
}

/** Accounts whose entries could not be read stay in the index and are tried again at the next start. */
async function loadHeld(stored: AccountIndex): Promise<void> {
  const found = await Promise.allSettled(stored.ids.map(readSession))
  let held = stored
  stored.ids.forEach((id, place) => {
    const result = found[place]
    if (result?.status !== 'fulfilled') return
    if (result.value) sessions.set(id, result.value)
    else held = removeFromIndex(held, id)
  })
  const front = held.active !== null && !sessions.has(held.active) ? { ...held, active: null } : held
  const next = front.active ?? mostRecent({ ...front, ids: front.ids.filter((id) => sessions.has(id)) })
  index = front.active === next ? front : activateAccount(front, next, front.used[next ?? 0] ?? 0)
  const complete = found.every((result) => result.status === 'fulfilled')
  if (complete && index !== stored) await writeIndex().catch(() => {})
}

async function loadOldSession(): Promise<void> {
  const [token, text] = await Promise.all([readEntry(OLD_TOKEN_KEY), readEntry(OLD_USER_KEY)])
  const user = parseUser(text)
  if (!token || !user) return
  sessions.set(user.id, { token, user })
  index = addAccount(EMPTY_INDEX, user.id, Date.now()).index
  try {
    await writeAccount(user.id)
  } catch {
    return
  }
  await Promise.allSettled([forgetEntry(OLD_TOKEN_KEY), forgetEntry(OLD_USER_KEY)])
}

/** false when there is no room for it. */
function hold(session: StoredSession): boolean {
  const result = addAccount(index, session.user.id, Date.now())
  if ('refused' in result) return false
  index = result.index
  sessions.set(session.user.id, session)
  ownWindow.write(FRONT_NOTE, String(session.user.id))
  return true
}

async function load(): Promise<void> {
  const signedInMeanwhile = heldSessions()
  try {
    const stored = parseIndex(await readEntry(INDEX_KEY))
    indexUnread = false
    storedIndex = stored ?? EMPTY_INDEX
    if (stored) await loadHeld(stored)
    else await loadOldSession()
  } catch {
    indexUnread = true
  }
  if (!indexUnread) {
    for (const session of signedInMeanwhile.filter(hold)) await writeAccount(session.user.id).catch(() => {})
  }
  changed()
}

/** Takes over what another window of the app has changed. */
async function follow(): Promise<void> {
  if (indexUnread) return
  await mergeStored()
  const found = await Promise.all(index.ids.map(readSession))
  for (const session of found) {
    const isOwnNewer = unwritten > 0 && sessions.has(session?.user.id ?? 0)
    if (session && !isOwnNewer) sessions.set(session.user.id, session)
  }
  for (const id of sessions.keys()) if (!index.ids.includes(id)) sessions.delete(id)
  changed(true)
}

secrets.listen((key) => {
  if (loading && (key === INDEX_KEY || key.startsWith(TOKEN_PREFIX))) queue(follow).catch(() => {})
})

/** Reads what is held, once a run. Never fails. */
export function loadAccounts(): Promise<void> {
  loading ??= queue(load)
  return loading
}

export async function loadSession(): Promise<StoredSession | null> {
  await loadAccounts()
  return storedSession(Number(ownWindow.read(FRONT_NOTE))) ?? storedSession(index.active ?? mostRecent(index))
}

export function accountIndex(): AccountIndex {
  return index
}

export function storedSession(id: number | null): StoredSession | null {
  return (id !== null && sessions.get(id)) || null
}

export function heldSessions(): StoredSession[] {
  return index.ids.flatMap((id) => sessions.get(id) ?? [])
}

/** Holds the account and brings it to the front. */
export async function saveSession(session: StoredSession): Promise<'ok' | 'full'> {
  await loadAccounts()
  if (indexUnread) await queue(load)
  if (!hold(session)) return 'full'
  changed()
  await write(() => writeAccount(session.user.id))
  return 'ok'
}

export async function updateStoredSession(id: number, patch: { token?: string; user?: User }): Promise<void> {
  await loadAccounts()
  const session = sessions.get(id)
  if (!session) return
  sessions.set(id, { token: patch.token || session.token, user: patch.user ?? session.user })
  changed()
  await write(() => writeSession(id, { token: Boolean(patch.token), user: Boolean(patch.user) }))
}

export async function setActiveAccount(id: number | null): Promise<void> {
  await loadAccounts()
  ownWindow.write(FRONT_NOTE, String(id))
  const next = activateAccount(index, id, Date.now())
  if (next === index) return
  index = next
  changed()
  await write(writeIndex)
}

/** Forgets the account and its token, as far as the store allows; rejects when some of it stayed. */
export async function removeStoredAccount(id: number): Promise<void> {
  await loadAccounts()
  if (!index.ids.includes(id) && !sessions.has(id)) return
  index = removeFromIndex(index, id)
  sessions.delete(id)
  changed()
  await write(async () => {
    const steps = [writeIndex, () => forgetEntry(tokenKey(id)), () => forgetEntry(userKey(id))]
    const failures: unknown[] = []
    for (const step of steps) await step().catch((error: unknown) => failures.push(error))
    if (failures.length > 0) throw failures[0]
  })
}

export function subscribeAccounts(listener: AccountsListener): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export async function readDeviceTrust(): Promise<string | null> {
  return secrets.get(DEVICE_TRUST_KEY).catch(() => null)
}

export async function writeDeviceTrust(text: string): Promise<void> {
  await secrets.set(DEVICE_TRUST_KEY, text)
}
