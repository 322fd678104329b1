import type { User } from '@/core/protocol'
import { secrets } from '@/platform/storage/secrets'
import {
  forgetOldSession,
  forgetToken,
  forgetUser,
  readOldSession,
  readSession,
  readSessionNews,
  type StoredSession,
  unsee,
  writeToken,
  writeUser,
} from './accountEntries'
import {
  type AccountIndex,
  activateAccount,
  addAccount,
  EMPTY_INDEX,
  mostRecent,
  removeFromIndex,
} from './accountIndex'
import { dropToken, holdToken, storeTokensWith, tokenOf } from './accountTokens'
import { tokenVersionOf } from './sessionToken'
import {
  frontOfWindow,
  noteFront,
  onOthersChange,
  readIndex,
  withOthersChanges,
  writeIndex,
} from './windowAccounts'

export type { StoredSession } from './accountEntries'

/** `elsewhere`: another window of the app has changed the accounts. */
type AccountsListener = (elsewhere: boolean) => void

const DEVICE_TRUST_KEY = 'tavik.deviceTrust'

let index: AccountIndex = EMPTY_INDEX
const users = new Map<number, User>()
const listeners = new Set<AccountsListener>()
let loading: Promise<void> | null = null
let lastJob: Promise<unknown> = Promise.resolve()
/** The stored index may hold accounts that memory knows nothing of: nothing may be written over it. */
let indexUnread = false

function queue<T>(job: () => Promise<T>): Promise<T> {
  const run = lastJob.then(job)
  lastJob = run.catch(() => {})
  return run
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

function keep({ token, user }: StoredSession): void {
  users.set(user.id, user)
  holdToken(user.id, token)
}

function drop(id: number): void {
  users.delete(id)
  unsee(id)
}

/** Writes what the store does not hold yet, also what it could not take before. */
async function writeSession(id: number): Promise<void> {
  const session = storedSession(id)
  if (!session) return
  await writeToken(id, session.token)
  await writeUser(session.user)
}

/** With what the store could not take before of any account: an index alone would not bring it back. */
async function storeIndex(): Promise<void> {
  if (indexUnread) throw new Error('The stored accounts could not be read')
  for (const id of index.ids) await writeSession(id).catch(() => {})
  // What another window writes between these two is lost.
  index = await withOthersChanges(() => index)
  await writeIndex(index)
}

async function writeAccount(id: number): Promise<void> {
  if (!users.has(id)) return
  if (indexUnread) throw new Error('The stored accounts could not be read')
  await writeSession(id)
  await storeIndex()
}

/** Accounts whose entries could not be read stay in the index and are tried again at the next start. */
async function loadHeld(stored: AccountIndex): Promise<void> {
  const found = await Promise.allSettled(stored.ids.map(readSession))
  let held = stored
  stored.ids.forEach((id, place) => {
    const result = found[place]
    if (result?.status !== 'fulfilled') return
    if (!result.value) held = removeFromIndex(held, id)
    // Who has signed in meanwhile has the newer one.
    else if (!users.has(id)) keep(result.value)
  })
  const front = held.active !== null && !users.has(held.active) ? { ...held, active: null } : held
  const next = front.active ?? mostRecent({ ...front, ids: front.ids.filter((id) => users.has(id)) })
  index = front.active === next ? front : activateAccount(front, next, front.used[next ?? 0] ?? 0)
  const complete = found.every((result) => result.status === 'fulfilled')
  if (complete && index !== stored) await storeIndex().catch(() => {})
}

async function loadOldSession(): Promise<void> {
  const session = await readOldSession()
  if (!session) return
  keep(session)
  index = addAccount(EMPTY_INDEX, session.user.id, Date.now()).index
  try {
    await writeAccount(session.user.id)
  } catch {
    return
  }
  await forgetOldSession()
}

/** false when there is no room for it. */
function hold(user: User): boolean {
  const result = addAccount(index, user.id, Date.now())
  if ('refused' in result) return false
  index = result.index
  users.set(user.id, user)
  noteFront(user.id)
  return true
}

async function load(): Promise<void> {
  const signedInMeanwhile = heldSessions()
  try {
    const stored = await readIndex()
    indexUnread = false
    if (stored) await loadHeld(stored)
    else await loadOldSession()
  } catch {
    indexUnread = true
  }
  if (!indexUnread) {
    for (const { user } of signedInMeanwhile) if (hold(user)) await writeAccount(user.id).catch(() => {})
  }
  changed()
}

async function takeNews(id: number): Promise<void> {
  const { token, user } = await readSessionNews(id)
  if (user) users.set(id, user)
  // This window may hold the token of a new password, which has ended the stored one.
  if (token && tokenVersionOf(token) >= tokenVersionOf(tokenOf(id))) holdToken(id, token)
}

/** Takes over what another window of the app has changed. */
async function follow(): Promise<void> {
  if (indexUnread) return
  index = await withOthersChanges(() => index)
  await Promise.all(index.ids.map(takeNews))
  // The token stays for the account in front, which has yet to sign out.
  for (const id of users.keys()) if (!index.ids.includes(id)) drop(id)
  changed(true)
}

/** Resolves once this window knows what the others have stored. Never rejects. */
export async function followOthers(): Promise<void> {
  if (loading) await queue(follow).catch(() => {})
}

onOthersChange(() => void followOthers())
storeTokensWith((id) => queue(() => writeSession(id)))

/** Reads what is held, once a run. Never fails. */
export function loadAccounts(): Promise<void> {
  loading ??= queue(load)
  return loading
}

export async function loadSession(): Promise<StoredSession | null> {
  await loadAccounts()
  return storedSession(frontOfWindow()) ?? storedSession(index.active ?? mostRecent(index))
}

export function accountIndex(): AccountIndex {
  return index
}

export function storedSession(id: number | null): StoredSession | null {
  const user = id === null ? undefined : users.get(id)
  const token = tokenOf(id)
  return user && token ? { token, user } : null
}

export function heldSessions(): StoredSession[] {
  return index.ids.flatMap((id) => storedSession(id) ?? [])
}

/** Holds the account and brings it to the front. Without a token it goes on with the one that it has. */
export async function saveSession({ token, user }: { token?: string; user: User }): Promise<'ok' | 'full'> {
  await loadAccounts()
  if (indexUnread) await queue(load)
  if (!hold(user)) return 'full'
  if (token) holdToken(user.id, token)
  changed()
  await queue(() => writeAccount(user.id))
  return 'ok'
}

export async function updateStoredSession(id: number, patch: { token?: string; user?: User }): Promise<void> {
  await loadAccounts()
  if (!users.has(id)) return
  if (patch.user) users.set(id, patch.user)
  if (patch.token) holdToken(id, patch.token)
  changed()
  await queue(() => writeSession(id))
}

export async function setActiveAccount(id: number | null): Promise<void> {
  await loadAccounts()
  noteFront(id)
  const next = activateAccount(index, id, Date.now())
  if (next === index) return
  index = next
  changed()
  await queue(storeIndex)
}

/** Forgets the account and its token, as far as the store allows; rejects when some of it stayed. */
export async function removeStoredAccount(id: number): Promise<void> {
  await loadAccounts()
  dropToken(id)
  if (!index.ids.includes(id) && !users.has(id)) return
  index = removeFromIndex(index, id)
  drop(id)
  changed()
  await queue(async () => {
    const steps = [storeIndex, () => forgetToken(id), () => forgetUser(id)]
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
