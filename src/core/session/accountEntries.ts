import type { User } from '@/core/protocol'
import { parseJson } from '@/core/unknownValues'
import { secrets } from '@/platform/storage/secrets'
import { readUser } from './userRecord'

export interface StoredSession {
  token: string
  user: User
}

export const TOKEN_PREFIX = 'tavik.t.'
const tokenKey = (id: number) => `${TOKEN_PREFIX}${id}`
const userKey = (id: number) => `tavik.u.${id}`
// Of the time when the app held a single session.
const OLD_TOKEN_KEY = 'tavik.token'
const OLD_USER_KEY = 'tavik.user'

/**
 * By key: what the store held when this window last saw it. What it holds besides, another window has written;
 * what memory holds besides, the store has not taken yet.
 */
const seen = new Map<string, string | null>()

export const lastSeen = (key: string): string | null => seen.get(key) ?? null

/** null only when there is no entry; one failure is forgiven, a second one rejects. */
export async function readEntry(key: string): Promise<string | null> {
  const text = (await secrets.get(key).catch(() => secrets.get(key))) || null
  seen.set(key, text)
  return text
}

/** The text of an entry that another window has written meanwhile. */
async function readNews(key: string): Promise<string | null> {
  const before = lastSeen(key)
  const text = await readEntry(key)
  return text === before ? null : text
}

export async function writeEntry(key: string, text: string): Promise<void> {
  if (text === lastSeen(key)) return
  await secrets.set(key, text)
  seen.set(key, text)
}

async function forgetEntry(key: string): Promise<void> {
  seen.delete(key)
  await secrets.remove(key).catch(() => secrets.set(key, ''))
}

async function readPair(tokenEntry: string, userEntry: string): Promise<StoredSession | null> {
  const [token, text] = await Promise.all([readEntry(tokenEntry), readEntry(userEntry)])
  const user = readUser(parseJson(text))
  return token && user ? { token, user } : null
}

export async function readSession(id: number): Promise<StoredSession | null> {
  const session = await readPair(tokenKey(id), userKey(id))
  return session?.user.id === id ? session : null
}

/** What other windows have stored of the account since this one last looked. */
export async function readSessionNews(id: number): Promise<{ token: string | null; user: User | null }> {
  const [token, text] = await Promise.all([readNews(tokenKey(id)), readNews(userKey(id))])
  return { token, user: readUser(parseJson(text)) }
}

export const writeToken = (id: number, token: string) => writeEntry(tokenKey(id), token)
export const writeUser = (user: User) => writeEntry(userKey(user.id), JSON.stringify(user))
export const forgetToken = (id: number) => forgetEntry(tokenKey(id))
export const forgetUser = (id: number) => forgetEntry(userKey(id))

/** For an account that left this window: should it come back, all of it is news. */
export function unsee(id: number): void {
  seen.delete(tokenKey(id))
  seen.delete(userKey(id))
}

export const readOldSession = () => readPair(OLD_TOKEN_KEY, OLD_USER_KEY)
export const forgetOldSession = () => Promise.allSettled([OLD_TOKEN_KEY, OLD_USER_KEY].map(forgetEntry))
