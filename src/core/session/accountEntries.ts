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

/** null only when there is no entry; one failure is forgiven, a second one rejects. */
export async function readEntry(key: string): Promise<string | null> {
  const text = await secrets.get(key).catch(() => secrets.get(key))
  return text || null
}

async function forgetEntry(key: string): Promise<void> {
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

export const writeToken = (id: number, token: string) => secrets.set(tokenKey(id), token)
export const writeUser = (user: User) => secrets.set(userKey(user.id), JSON.stringify(user))
export const forgetToken = (id: number) => forgetEntry(tokenKey(id))
export const forgetUser = (id: number) => forgetEntry(userKey(id))

export const readOldSession = () => readPair(OLD_TOKEN_KEY, OLD_USER_KEY)
export const forgetOldSession = () => Promise.allSettled([OLD_TOKEN_KEY, OLD_USER_KEY].map(forgetEntry))
