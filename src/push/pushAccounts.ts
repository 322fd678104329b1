import { gateOf } from '@/core/session/accountGate'
import { getAuthToken } from '@/core/session/accountTokens'
import { heldSessions, type StoredSession } from '@/core/session/heldAccounts'
import { useChat } from '@/messaging/chats/chatStore'

/**
 * Accounts that have signed out, until they sign in again. The chat store and the storage still show
 * an account while it leaves; push must no longer count it.
 */
const signedOut = new Set<number>()

export function noteSignedOut(userId: number): void {
  signedOut.add(userId)
}

export function noteSignedIn(userId: number): void {
  signedOut.delete(userId)
}

/** The signed-in user, at a gate or not; 0 for nobody. */
export function activeUserId(): number {
  const { status, user } = useChat.getState()
  return status === 'signedIn' && user && !signedOut.has(user.id) ? user.id : 0
}

/** The signed-in user who may be notified; 0 for nobody. */
export function pushUserId(): number {
  return gateOf(useChat.getState().user) === null ? activeUserId() : 0
}

export function heldAccounts(): StoredSession[] {
  return heldSessions().filter(({ user }) => !signedOut.has(user.id))
}

export function isHeld(userId: number): boolean {
  return heldAccounts().some(({ user }) => user.id === userId)
}

export function stillKept(userId: number): boolean {
  return userId === activeUserId() || isHeld(userId)
}

export function keptIds(): number[] {
  const active = activeUserId()
  const ids = heldAccounts().map(({ user }) => user.id)
  return active && !ids.includes(active) ? [active, ...ids] : ids
}

export interface PushSession {
  userId: number
  token: string
  /** The account on screen. */
  front: boolean
}

export function pushSessions(): PushSession[] {
  const active = activeUserId()
  const user = pushUserId()
  const token = getAuthToken()
  const front = user && token ? [{ userId: user, token, front: true }] : []
  const others = heldAccounts()
    .filter((held) => held.user.id !== active && gateOf(held.user) === null)
    .map((held) => ({ userId: held.user.id, token: held.token, front: false }))
  return [...front, ...others]
}
