import type { BlockedPerson, Person, Presence, Time, UserStatus } from '@/core/protocol'
import { asciiDigits } from '@/i18n/digits'
import type { Service } from '../base/service'
import type { Account, World } from '../base/world'

export const MOBILE = /^(?:\+98|0098|98|0)?(9\d{9})$/

/** Latin digits, no blanks and dashes: people type numbers and codes in many ways. */
export function plainDigits(text: string): string {
  return asciiDigits(text).replace(/[\s\u200c\u200e\u200f\u202a-\u202e\u2066-\u2069-]/g, '')
}

/** "+989…" of an Iranian mobile number, as the service keeps it. */
export function mobileOf(text: string): string | null {
  const digits = MOBILE.exec(plainDigits(text))?.[1]
  return digits ? `+98${digits}` : null
}

export function findAccount(world: World, identifier: string): Account | null {
  const name = identifier.trim().replace(/^@/, '').toLowerCase()
  const mobile = mobileOf(identifier)
  for (const account of world.accounts.values()) {
    if (account.state === 'deleted' || account.kind !== 'person') continue
    const { username, email, phone } = account.user
    if (username.toLowerCase() === name || email?.toLowerCase() === name) return account
    if (mobile !== null && phone === mobile) return account
  }
  return null
}

export function accountByUsername(world: World, username: string): Account | null {
  const name = username.trim().replace(/^@/, '').toLowerCase()
  for (const account of world.accounts.values()) {
    if (account.state !== 'deleted' && account.user.username.toLowerCase() === name) return account
  }
  return null
}

export function nameOf(account: Account): string {
  return account.user.displayName || account.user.username
}

/** People as lists of blocked and banned ones show them. */
export function namesOf(world: World, userIds: Iterable<number>): BlockedPerson[] {
  return [...userIds].flatMap((id) => {
    const account = world.accounts.get(id)
    if (!account) return []
    const { username, displayName, avatar } = account.user
    return [{ id, username, displayName, avatar }]
  })
}

export function canBeReached(account: Account): boolean {
  return account.state === 'active'
}

/** Invisible people look offline to everybody else. */
export function isOnline(service: Service, account: Account): boolean {
  if (account.kind === 'bot' || account.isStaged) return true
  return account.user.status !== 'offline' && service.live.isConnected(account.user.id)
}

export function personOf(service: Service, account: Account): Person {
  const { id, username, displayName, avatar } = account.user
  return { id, username, displayName, avatar, isOnline: isOnline(service, account) }
}

export function shownPresence(
  service: Service,
  account: Account,
): { isOnline: boolean; status: Presence; lastSeen: Time | null } {
  const online = isOnline(service, account)
  return { isOnline: online, status: online ? account.user.status : 'offline', lastSeen: account.lastSeen }
}

export function areFriends(world: World, one: number, other: number): boolean {
  return world.friendLinks.some(
    (link) =>
      link.accepted && ((link.from === one && link.to === other) || (link.from === other && link.to === one)),
  )
}

export function friendIds(world: World, userId: number): number[] {
  return world.friendLinks
    .filter((link) => link.accepted && (link.from === userId || link.to === userId))
    .map((link) => (link.from === userId ? link.to : link.from))
}

export function isBlockedBetween(world: World, one: number, other: number): boolean {
  return Boolean(world.accounts.get(one)?.blocked.has(other) || world.accounts.get(other)?.blocked.has(one))
}

/** Who learns whether this user is online: people who share a chat, friends, and holders of the number. */
function watchersOf(world: World, account: Account): Set<number> {
  const watchers = new Set(friendIds(world, account.user.id))
  for (const chat of world.chats.values()) {
    if (chat.members.has(account.user.id)) for (const memberId of chat.members.keys()) watchers.add(memberId)
  }
  for (const holder of holdersOf(world, account.user.phone)) watchers.add(holder.user.id)
  watchers.delete(account.user.id)
  return watchers
}

/** Accounts that hold this number among their contacts. */
export function holdersOf(world: World, phone: string | null): Account[] {
  if (phone === null) return []
  return [...world.accounts.values()].filter((account) =>
    account.contacts.some((contact) => contact.phone === phone),
  )
}

export function tellPresence(service: Service, account: Account): void {
  const status: UserStatus = { userId: account.user.id, ...shownPresence(service, account) }
  service.live.tell(watchersOf(service.world, account), 'user:status', status)
}

export function setStatus(service: Service, me: Account, status: Presence): void {
  me.user.status = status
  service.live.tell([me.user.id], 'user:statusSelf', { status })
  tellPresence(service, me)
}
