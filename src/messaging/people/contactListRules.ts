import { savedNameOf } from '@/core/nameRules'
import type { Contact } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import { ApiError } from '@/core/service/apiError'
import { codeKey, CONTACT_ERRORS } from '@/i18n/codeTexts'
import { parseUtc } from '@/i18n/format'
import type { TextKey } from '@/i18n/text'
import { persianOrder } from './persianOrder'
import type { PhoneBookEntry, PhoneKey } from './phoneBookRules'

/** How long somebody counts as new on the service. */
export const FRESH_MS = 7 * 24 * 60 * 60 * 1000
/** How far the service's clock may be ahead. */
const SKEW_MS = 60_000

/** Epoch ms; -Infinity for an unknown time. */
const timeOf = (time: string | null | undefined) => parseUtc(time)?.getTime() ?? -Infinity

function joinedLately({ joinedAt }: Contact, now: number): number {
  const joined = timeOf(joinedAt)
  return now - joined <= FRESH_MS && joined <= now + SKEW_MS ? joined : -Infinity
}

export const isFresh = (contact: Contact, now: number): boolean => joinedLately(contact, now) > -Infinity

const byName = persianOrder({ sensitivity: 'base', numeric: true })

/** Of two infinite values, which have no difference, none is greater. */
const greaterFirst = (a: number, b: number) => (a === b ? 0 : b > a ? 1 : -1)

/** New ones first, then those online, then by when they were last seen. */
export function sortContacts(contacts: readonly Contact[], now: number): Contact[] {
  const ranked = contacts.map((contact) => ({
    contact,
    joined: joinedLately(contact, now),
    online: contact.isOnline ? 1 : 0,
    seen: timeOf(contact.lastSeen),
    name: savedNameOf(contact),
  }))
  ranked.sort(
    (a, b) =>
      greaterFirst(a.joined, b.joined) ||
      greaterFirst(a.online, b.online) ||
      greaterFirst(a.seen, b.seen) ||
      byName(a.name, b.name),
  )
  return ranked.map(({ contact }) => contact)
}

/** `shown` gives the names under which a contact stands in the list. A bare number is no name. */
export function searchContacts(
  contacts: Contact[],
  query: string,
  shown: (contact: Contact) => { name: string; own: string | null },
): Contact[] {
  const isFound = searchFor(query)
  return contacts.filter((contact) => {
    const { name, own } = shown(contact)
    return isFound(name === contact.phone ? '' : name, own)
  })
}

export const rowHasPresence = ({ isOnline }: Contact): boolean => isOnline != null

export function notOnTavik(
  book: PhoneBookEntry[],
  matchedKeys: Record<PhoneKey, number>,
  hiddenKeys: Record<PhoneKey, true> = {},
): PhoneBookEntry[] {
  return book.filter(({ key }) => !(key in matchedKeys) && !(key in hiddenKeys))
}

const MOST_MINUTES = 120

/** The text for a contact that was not taken; `n` is the wait that it speaks of. */
export function contactRefusal(failure: unknown): { key: TextKey; n?: number } {
  if (!(failure instanceof ApiError)) return { key: 'common.error' }
  const body = Object(failure.data) as { error?: unknown; retryAfterS?: unknown }
  const reason = typeof body.error === 'string' ? body.error : failure.code
  const known = codeKey(CONTACT_ERRORS, reason)
  if (known) return { key: known }
  if (reason === 'limit') return waitOf(Number(body.retryAfterS))
  if (reason === 'too_fast' || failure.status === 429) return { key: 'contacts.tooFast' }
  if (reason === 'contacts_off') return { key: 'contacts.off' }
  return { key: failure.status === 404 ? 'contacts.gone' : 'common.error' }
}

function waitOf(seconds: number): { key: TextKey; n?: number } {
  if (!(seconds > 0)) return { key: 'contacts.full' }
  const minutes = Math.ceil(seconds / 60)
  if (minutes <= MOST_MINUTES) return { key: 'contacts.waitMin', n: minutes }
  return { key: 'contacts.waitHours', n: Math.ceil(seconds / 3600) }
}
