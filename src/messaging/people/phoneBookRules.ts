import type { ContactItem, ContactSyncBody } from '@/core/protocol'
import { firstCharacters, singleSpaced } from '@/core/textCut'
import { asciiDigits } from '@/i18n/digits'
import { DIRECTION_MARKS, UNSEEN } from '@/messaging/textMarks'
import type { RawPhoneBookEntry } from '@/platform/types'
import { byCodeUnits, persianOrder } from './persianOrder'

/** "+98" and ten digits from 9 on: the only form in which numbers are compared, kept and uploaded. */
export type PhoneKey = string

export interface PhoneBookEntry {
  key: PhoneKey
  firstName: string
  lastName: string
  /** Both names; never empty. */
  label: string
}

/** What the service accepted last. */
export interface ContactsSnapshot {
  digest: string
  entries: Record<PhoneKey, [firstName: string, lastName: string]>
}

export interface SyncPlan extends Omit<ContactSyncBody, 'device'> {
  /** The entries that the plan covers. */
  set: PhoneBookEntry[]
}

/** In code points. */
export const NAME_MAX = 64
export const MAX_ITEMS = 5000
const MAX_BYTES = 900_000
/** Size of an uploaded item without its names. */
const ITEM_BYTES = 52
const MAX_TYPED = 32

const NO_DIGITS = new RegExp(`[\\s().\\u200b-\\u200f${DIRECTION_MARKS}-]`, 'g')
const MOBILE = /^(?:\+?98|0?)(9[0-9]{9})$/

export function normalizeIranMobile(value: unknown): PhoneKey | null {
  if (typeof value !== 'string') return null
  const typed = asciiDigits(value).trim()
  if (typed.length > MAX_TYPED) return null
  const digits = MOBILE.exec(typed.replace(NO_DIGITS, '').replace(/^00/, '+'))?.[1]
  return digits ? `+98${digits}` : null
}

export function cleanName(value: unknown, max = NAME_MAX): string {
  if (typeof value !== 'string') return ''
  const text = singleSpaced(value.replace(UNSEEN, ''))
  return firstCharacters(text, max).trim()
}

const persian = persianOrder()
const compareLabels = (a: string, b: string) => persian(a, b) || byCodeUnits(a, b)

/** One entry for each mobile number; of two names for one number the first in the alphabet. */
export function bookFromRaw(people: readonly RawPhoneBookEntry[] | null | undefined): PhoneBookEntry[] {
  const book = new Map<PhoneKey, PhoneBookEntry>()
  for (const person of people ?? []) {
    const lastName = cleanName(person?.lastName)
    const firstName = cleanName(person?.firstName) || (lastName ? '' : cleanName(person?.name))
    const label = `${firstName} ${lastName}`.trim()
    if (!label) continue
    for (const number of person.numbers ?? []) {
      const key = normalizeIranMobile(number)
      const held = key && book.get(key)
      if (key && (!held || compareLabels(held.label, label) > 0))
        book.set(key, { key, firstName, lastName, label })
    }
  }
  return [...book.values()]
}

/** 64-bit FNV-1a of the text in UTF-8, in two halves: a phone would take seconds for a book in big integers. */
export function fnv1a64(text: string): string {
  let high = 0xcbf29ce4
  let low = 0x84222325
  for (const byte of new TextEncoder().encode(text)) {
    low = (low ^ byte) >>> 0
    // Times the prime 2^40 + 0x1b3.
    const product = low * 0x1b3
    high = (high * 0x1b3 + Math.floor(product / 2 ** 32) + ((low << 8) >>> 0)) % 2 ** 32
    low = product % 2 ** 32
  }
  return [high, low].map((half) => half.toString(16).padStart(8, '0')).join('')
}

export function bookDigest(book: readonly PhoneBookEntry[]): string {
  const lines = book.map(({ key, firstName, lastName }) => `${key}\t${firstName}\t${lastName}\n`)
  return fnv1a64(lines.sort(byCodeUnits).join(''))
}

/** Roughly how many bytes a name takes in JSON. */
function sizeOf(name: string): number {
  let size = 0
  for (const character of name) {
    const code = character.codePointAt(0) ?? 0
    if (code < 0x80) size += character === '"' || character === '\\' ? 2 : 1
    else size += code < 0x800 ? 2 : code < 0x10000 ? 3 : 4
  }
  return size
}

const bytesOf = (entry: PhoneBookEntry) => ITEM_BYTES + sizeOf(entry.firstName) + sizeOf(entry.lastName)

/** What of the book fits into one upload; always the same part of the same book. */
export function capBook(book: PhoneBookEntry[]): PhoneBookEntry[] {
  const total = book.reduce((bytes, entry) => bytes + bytesOf(entry), 0)
  if (book.length <= MAX_ITEMS && total <= MAX_BYTES) return book
  let bytes = 0
  const sorted = [...book].sort((a, b) => byCodeUnits(a.key, b.key)).slice(0, MAX_ITEMS)
  const tooMany = sorted.findIndex((entry) => (bytes += bytesOf(entry)) > MAX_BYTES)
  return tooMany < 0 ? sorted : sorted.slice(0, tooMany)
}

const itemOf = ({ key, firstName, lastName }: PhoneBookEntry): ContactItem => ({
  phone: key,
  firstName,
  lastName,
})

/** The changes since the snapshot, or everything where there is none. */
export function planSync(book: PhoneBookEntry[], snapshot: ContactsSnapshot | null): SyncPlan {
  const set = capBook(book)
  const digest = bookDigest(set)
  const whole = { full: true, base: null, digest, items: set.map(itemOf), removed: [], set }
  if (!snapshot) return whole

  const held = new Map(Object.entries(snapshot.entries))
  const isNew = ({ key, firstName, lastName }: PhoneBookEntry) => {
    const names = held.get(key)
    return !names || names[0] !== firstName || names[1] !== lastName
  }
  const keys = new Set(set.map(({ key }) => key))
  const items = set.filter(isNew).map(itemOf)
  const removed = [...held.keys()].filter((key) => !keys.has(key))
  if (items.length > MAX_ITEMS || removed.length > MAX_ITEMS) return whole
  return { full: false, base: snapshot.digest, digest, items, removed, set }
}

export function requestOf({ full, base, digest, items, removed }: SyncPlan, device: string): ContactSyncBody {
  return { device, full, base, digest, items, removed }
}

export function snapshotOf(set: readonly PhoneBookEntry[]): ContactsSnapshot {
  const entries = set.map(({ key, firstName, lastName }) => [key, [firstName, lastName]] as const)
  return { digest: bookDigest(set), entries: Object.fromEntries(entries) as ContactsSnapshot['entries'] }
}
