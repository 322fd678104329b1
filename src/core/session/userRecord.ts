import type { ContactFields, Friendship, Person, Presence, User } from '@/core/protocol'
import { isRecord, readId, textOf, textOrNull } from '@/core/unknownValues'

type Check = (value: unknown) => boolean

const PRESENCES: ReadonlySet<unknown> = new Set<Presence>(['online', 'busy', 'offline'])

const isText: Check = (value) => typeof value === 'string'
const isTextOrNull: Check = (value) => value === null || isText(value)

/** What the screens draw as it is. */
const CHECKS: Readonly<Record<string, Check>> = {
  username: isText,
  displayName: isText,
  status: (value) => PRESENCES.has(value),
  bio: isTextOrNull,
  avatar: isTextOrNull,
  banner: isTextOrNull,
  phone: isTextOrNull,
  email: isTextOrNull,
  contactDeadline: isTextOrNull,
} satisfies Partial<Record<keyof User, Check>>

/** Leaves out what would break a screen; stored, it would break it at every later start as well. */
export function validFields<Fields extends object>(fields: Fields): Partial<Fields> {
  const valid = Object.entries(fields).filter(([name, value]) => CHECKS[name]?.(value) ?? true)
  return Object.fromEntries(valid) as Partial<Fields>
}

/** null when the value names no user. */
export function readUser(value: unknown): User | null {
  const id = isRecord(value) && readId(value.id)
  if (!id) return null
  return { username: '', displayName: '', ...validFields(value), id } as User
}

/** What a reply says of the user, without what it says of the session. */
export function profileFields(reply: object): Partial<User> {
  const fields: Record<string, unknown> = { ...reply }
  delete fields.token
  delete fields.deviceTrust
  return validFields(fields)
}

/** A flag that the reply lacks is lifted. */
export function userFromMe(user: User | null, reply: Partial<User>): User {
  const fields: Partial<User> & { passwordWithoutCurrentS?: number } = profileFields(reply)
  delete fields.passwordWithoutCurrentS
  return {
    ...(user as User),
    ...fields,
    mustChangePassword: Boolean(reply.mustChangePassword),
    needsContact: Boolean(reply.needsContact),
    awaitingApproval: Boolean(reply.awaitingApproval),
    contactDeadline: fields.contactDeadline || null,
    abroadStatus: reply.abroadStatus || null,
  }
}

export function userWithContacts(user: User, reply: Partial<ContactFields>): User {
  const { phone, email, contactDeadline } = validFields(reply)
  return {
    ...user,
    phone: phone || null,
    email: email || null,
    needsContact: Boolean(reply.needsContact),
    awaitingApproval: Boolean(reply.awaitingApproval),
    abroadStatus: reply.abroadStatus || null,
    contactDeadline: contactDeadline || null,
  }
}

/** Leaves out whoever has no id. */
export function readPeople(list: readonly object[]): Person[] {
  return list.filter(isRecord).flatMap(({ id, username, displayName, avatar, isOnline }) =>
    readId(id)
      ? {
          id: readId(id),
          username: textOf(username),
          displayName: textOf(displayName),
          avatar: textOrNull(avatar),
          isOnline: isOnline === true,
        }
      : [],
  )
}

/** Leaves out rows without a person. */
export const readFriendships = (rows: readonly unknown[]): Friendship[] =>
  rows.filter(isRecord).flatMap(({ id, user }) => {
    const [person] = isRecord(user) ? readPeople([user]) : []
    return readId(id) && person ? { id: readId(id), user: person } : []
  })
