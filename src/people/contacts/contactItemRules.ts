import { pickNameWithOwn, savedNameOf, type NameMaps } from '@/core/nameRules'
import type { Contact } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import { newerSeen } from '@/i18n/format'
import type { TextKey } from '@/i18n/text'
import { rowHasPresence, searchContacts, sortContacts } from '@/messaging/people/contactListRules'
import type { PhoneBookEntry } from '@/messaging/people/phoneBookRules'

export interface ShownContact {
  contact: Contact
  name: string
  own: string | null
}

export type ContactListItem =
  | { kind: 'action'; key: 'add' | 'invite' }
  | { kind: 'section'; key: string; title: TextKey }
  | ({ kind: 'person'; key: string } & ShownContact)
  | { kind: 'invitee'; key: string; entry: PhoneBookEntry }

export const ITEM_HEIGHTS: Record<ContactListItem['kind'], number> = {
  action: 52,
  section: 36,
  person: 64,
  invitee: 64,
}

interface PeopleChoice {
  typed: string
  names: NameMaps
  /** By user. */
  lastSeenAt: Readonly<Record<number, string>>
  now: number
}

/** The contacts that can be written to. A number without an account has nobody behind it. */
export function shownContacts(
  rows: readonly Contact[],
  { typed, names, lastSeenAt, now }: PeopleChoice,
): ShownContact[] {
  const nameOf = (row: Contact) => pickNameWithOwn(row.userId, row.ownName || savedNameOf(row), names)
  const people = rows.flatMap((row) => {
    if (!row.userId) return []
    const seen = rowHasPresence(row) && newerSeen(row.lastSeen, lastSeenAt[row.userId])
    return seen && seen !== row.lastSeen ? { ...row, lastSeen: seen } : row
  })
  return sortContacts(searchContacts(people, typed, nameOf), now).map((contact) => ({
    contact,
    ...nameOf(contact),
  }))
}

export function findInvitees(invitees: PhoneBookEntry[], typed: string): PhoneBookEntry[] {
  const isFound = searchFor(typed)
  return invitees.filter(({ label }) => isFound(label))
}

/** What the list holds, from top to bottom. */
export function contactItems(
  people: readonly ShownContact[],
  invitees: readonly PhoneBookEntry[],
  isSearching: boolean,
): ContactListItem[] {
  const items: ContactListItem[] = []
  if (!isSearching) items.push({ kind: 'action', key: 'add' })
  if (!isSearching && invitees.length > 0) items.push({ kind: 'action', key: 'invite' })
  if (people.length > 0) items.push({ kind: 'section', key: 'people', title: 'contacts.onTavik' })
  for (const person of people) items.push({ kind: 'person', key: `c${person.contact.id}`, ...person })
  if (invitees.length > 0) items.push({ kind: 'section', key: 'invitees', title: 'contacts.notOnTavik' })
  for (const entry of invitees) items.push({ kind: 'invitee', key: entry.key, entry })
  return items
}

/** Where each item begins, and the end of the last one. */
export function itemOffsets(items: readonly ContactListItem[]): number[] {
  const offsets = [0]
  let end = 0
  for (const { kind } of items) offsets.push((end += ITEM_HEIGHTS[kind]))
  return offsets
}
