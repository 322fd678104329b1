import { savedNameOf } from '@/core/nameRules'
import type { Contact, ContactItem, ContactSyncAnswer } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import type { PhoneBookPermission } from '@/platform/types'
import { persianOrder } from './persianOrder'
import type { PhoneBookEntry, PhoneKey } from './phoneBookRules'

interface IntroFacts {
  /** It was answered already. */
  seen: boolean
  /** The account is held at a gate. */
  gate: boolean
  inCall: boolean
  appFromNotification: boolean
  /** The service offers contacts, and they are loaded. */
  available: boolean
}

export function shouldOfferIntro(userId: number, facts: IntroFacts): boolean {
  const { seen, gate, inCall, appFromNotification, available } = facts
  return userId > 0 && available && !seen && !gate && !inCall && !appFromNotification
}

interface SyncFacts {
  permission: PhoneBookPermission
  /** The introduction was accepted. */
  consented: boolean
  loaded: boolean
  syncOn: boolean
}

/** The card above the contacts that asks for what is missing. */
export function contactsCard({
  permission,
  consented,
  loaded,
  syncOn,
}: SyncFacts): 'blocked' | 'allow' | 'syncOff' | null {
  if (permission === 'blocked') return 'blocked'
  if (permission !== 'granted' || !consented) return 'allow'
  return loaded && !syncOn ? 'syncOff' : null
}

export function syncSwitchShown({ syncOn, permission, consented }: Omit<SyncFacts, 'loaded'>): boolean {
  return syncOn && permission === 'granted' && consented
}

export interface FoundPerson {
  userId: number
  name: string
  /** What they call themselves, where it is another name. */
  own: string | null
  avatar: string | null
}

/** Who in the phone book is on the service, and who could be invited. */
export interface FoundModel {
  onTavik: FoundPerson[]
  notOnTavik: PhoneBookEntry[]
}

const persian = persianOrder()

const nameOf = (entry: PhoneBookEntry) =>
  savedNameOf({ ...entry, phone: '' }) || entry.label.trim() || entry.key

function personOf(
  userId: number,
  name: string,
  own: unknown,
  avatar: string | null | undefined,
): FoundPerson {
  const ownName = typeof own === 'string' ? own.trim() : ''
  return { userId, name, own: ownName && ownName !== name ? ownName : null, avatar: avatar || null }
}

function finish(people: FoundPerson[], book: PhoneBookEntry[], known: ReadonlySet<PhoneKey>): FoundModel {
  return {
    onTavik: people.sort((a, b) => persian(a.name, b.name)),
    notOnTavik: book.filter(({ key }) => !known.has(key)),
  }
}

/** The numbers at the end of an upload that the service has not looked at yet. */
export function putOff({ deferred }: Partial<ContactSyncAnswer>, sent: ContactItem[]): Set<PhoneKey> {
  const count = Math.min(sent.length, Math.max(0, Number(deferred) || 0))
  return new Set(sent.slice(sent.length - count).map(({ phone }) => phone))
}

/** From the answer to an upload of `sent`. What the service has not looked at yet is in neither list. */
export function foundModel(
  answer: Partial<Pick<ContactSyncAnswer, 'onTavik' | 'deferred'>>,
  book: PhoneBookEntry[],
  sent: ContactItem[],
): FoundModel {
  const entries = new Map(book.map((entry) => [entry.key, entry]))
  const people = new Map<number, FoundPerson>()
  const known = putOff(answer, sent)
  for (const match of Array.isArray(answer.onTavik) ? answer.onTavik : []) {
    const entry = entries.get(sent[match?.i]?.phone ?? '')
    const userId = readId(match?.userId)
    if (!entry || !userId) continue
    known.add(entry.key)
    if (!people.has(userId)) people.set(userId, personOf(userId, nameOf(entry), match.name, match.avatar))
  }
  return finish([...people.values()], book, known)
}

export function foundFromStore(
  rows: Contact[],
  book: PhoneBookEntry[],
  matchedKeys: Record<PhoneKey, number>,
): FoundModel {
  const people = new Map<number, FoundPerson>()
  for (const row of rows) {
    if (!row.userId || people.has(row.userId)) continue
    people.set(row.userId, personOf(row.userId, savedNameOf(row), row.ownName, row.avatar))
  }
  return finish([...people.values()], book, new Set(Object.keys(matchedKeys)))
}

/** A number with its middle hidden from onlookers. */
export function maskPhone(phone: string): string {
  return phone.replace(/^(\+98)(9\d\d)\d{3}(\d{4})$/, '$1 $2 \u2022\u2022\u2022 $3')
}
