import { setCallUser } from '@/calls/callStore'
import { keepSame } from '@/core/keepSame'
import type { ContactFields, User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isUnanswered } from '@/core/service/apiError'
import { type GateCode, withGate } from '@/core/session/accountGate'
import { storedSession, updateStoredSession } from '@/core/session/heldAccounts'
import { notePasswordSent } from '@/core/session/sentPassword'
import { sessionGuard } from '@/core/session/sessionGuard'
import { profileFields, userFromMe, userWithContacts, validFields } from '@/core/session/userRecord'
import { useChat } from '@/messaging/chats/chatStore'

const REFRESH_AFTER_MS = 60_000

let refreshing: Promise<void> | null = null
/** By the wall clock, as the other one may stand still while the device sleeps. */
let refreshedAt = -Infinity
/** Counts what changed the user's record apart from a refresh. */
let changes = 0

export function signedInUser(): User | null {
  const { status, user } = useChat.getState()
  return status === 'signedIn' ? user : null
}

function applyChange(user: User): void {
  changes += 1
  useChat.getState().applyUser(user)
}

/** For the record as it is stored: this window would write its own over what another one has changed. */
export function followRecord(stored: User): void {
  const user = signedInUser()
  const next = keepSame(user, stored)
  if (next === user) return
  changes += 1
  useChat.setState({ user: next })
  setCallUser(next)
}

async function fetchMe(): Promise<void> {
  const isCurrent = sessionGuard()
  const before = changes
  const reply = await api.me()
  if (!isCurrent()) return
  // The answer may be from before the change, and would undo it.
  if (before !== changes) return fetchMe()
  refreshedAt = Date.now()
  notePasswordSent(null)
  const user = signedInUser()
  if (user && user.id === reply.id) useChat.getState().applyUser(userFromMe(user, reply))
}

/** Brings the user's own record up to date; joins a refresh under way. */
export function refreshMe(): Promise<void> {
  if (refreshing) return refreshing
  const running = fetchMe().finally(() => {
    if (refreshing === running) refreshing = null
  })
  refreshing = running
  return running
}

export const refreshQuietly = () => refreshMe().catch(() => {})

export function refreshIfOld(): void {
  if (Math.abs(Date.now() - refreshedAt) >= REFRESH_AFTER_MS) void refreshQuietly()
}

/** The next session asks anew. */
export function forgetRefresh(): void {
  refreshing = null
  refreshedAt = -Infinity
}

/** Holds the account at the gate that the service named. */
export function requireGate(code: GateCode): void {
  const user = signedInUser()
  if (!user) return
  changes += 1
  const held = withGate(user, code)
  if (held !== user) useChat.getState().applyUser(held)
  void refreshQuietly()
}

interface Target {
  user: User
  isFront: boolean
}

/** A reply may come after a switch of accounts: it belongs to the one that asked. */
function targetOf(id: number | undefined): Target | null {
  const front = signedInUser()
  if (front && (id === undefined || id === front.id)) return { user: front, isFront: true }
  const held = id === undefined ? null : storedSession(id)
  return held && { user: held.user, isFront: false }
}

/** In front the token has come already by the way of every renewal. */
function applyTo({ isFront }: Target, user: User, token: unknown): void {
  if (isFront) {
    applyChange(user)
    return
  }
  const renewed = typeof token === 'string' && token ? { token } : {}
  updateStoredSession(user.id, { ...renewed, user }).catch(() => {})
}

export function contactsChanged(reply: Partial<ContactFields>, id?: number): void {
  const target = targetOf(id)
  if (target) applyTo(target, userWithContacts(target.user, reply), null)
}

/** Changes fields of an account's own record, wherever that account is by now. */
export function patchAccount(id: number, fields: Partial<User>): void {
  const target = targetOf(id)
  if (target) applyTo(target, { ...target.user, ...fields }, null)
}

export function passwordChanged(reply: Partial<User> & { token?: string }, id?: number): void {
  const target = targetOf(id)
  if (!target) return
  const { user } = target
  applyTo(target, { ...user, ...profileFields(reply), id: user.id, mustChangePassword: false }, reply.token)
}

/** Gives the account in front a new password. */
export async function changePassword(currentPassword: string, newPassword: string): Promise<void> {
  const id = signedInUser()?.id
  try {
    passwordChanged(await api.updateProfile({ currentPassword, newPassword }), id)
  } catch (failure) {
    if (id && isUnanswered(failure)) notePasswordSent(id)
    throw failure
  }
}

export function usernameChanged(
  reply: { user?: Partial<Pick<User, 'id' | 'username'>>; token?: string },
  id?: number,
): void {
  const target = targetOf(id)
  const changed = validFields(reply.user ?? {})
  if (!target || !changed.username || (changed.id && changed.id !== target.user.id)) return
  applyTo(target, { ...target.user, username: changed.username }, reply.token)
}
