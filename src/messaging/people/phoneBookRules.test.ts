import { describe, expect, it } from 'vitest'
import {
  bookDigest,
  bookFromRaw,
  capBook,
  cleanName,
  fnv1a64,
  MAX_ITEMS,
  normalizeIranMobile,
  planSync,
  snapshotOf,
  type PhoneBookEntry,
} from './phoneBookRules'

const KEY = '+989121234567'
const entry = (n: number, name = `N${n}`): PhoneBookEntry => ({
  key: `+98912${String(n).padStart(7, '0')}`,
  firstName: name,
  lastName: '',
  label: name,
})
const book = (length: number, name?: string) => Array.from({ length }, (_, i) => entry(length - i, name))

it.each([
  ['+98 (912) 123-45.67', KEY],
  ['0098 912 123 4567', KEY],
  ['989121234567', KEY],
  ['0912 123 4567', KEY],
  ['9121234567', KEY],
  ['\u2066۰۹۱۲۱۲۳۴۵۶۷\u2069', KEY],
  ['٠٩١٢١٢٣٤٥٦٧', KEY],
  ['+09121234567', null],
  ['0989121234567', null],
  ['+00989121234567', null],
  ['02112345678', null],
  ['+4917012345678', null],
  ['0912 123 45 67'.padEnd(33, '-'), null],
  [9121234567, null],
])('reads the number %s as %s', (typed, key) => {
  expect(normalizeIranMobile(typed)).toBe(key)
})

it('cleans names without parting emoji or Persian words', () => {
  expect(cleanName(' A\tli\u200e   Reza ')).toBe('Ali Reza')
  expect(cleanName('می\u200cروم')).toBe('می\u200cروم')
  expect(cleanName(`${'😀'.repeat(63)} x`)).toBe('😀'.repeat(63))
  expect(cleanName(null)).toBe('')
})

it('makes one entry for each number, under the first of its names', () => {
  const person = (firstName: string, ...numbers: string[]) => ({
    firstName,
    lastName: '',
    name: 'Full',
    numbers,
  })
  const made = bookFromRaw([
    person('پدر', '09121234567', '021'),
    person('بابا', '+98 912 123 4567', '0935 000 0000'),
    person('', '0936 000 0000'),
    { firstName: '', lastName: '', name: ' ', numbers: ['0937 000 0000'] },
  ])
  expect(made.map(({ key, label }) => [key, label])).toEqual([
    [KEY, 'بابا'],
    ['+989350000000', 'بابا'],
    ['+989360000000', 'Full'],
  ])
  expect(bookFromRaw(null)).toEqual([])
})

describe('the digest', () => {
  it('is FNV-1a over UTF-8', () => {
    expect(fnv1a64('')).toBe('cbf29ce484222325')
    expect(fnv1a64('foobar')).toBe('85944171f73967e8')
    const slow = (text: string) => {
      let hash = 0xcbf29ce484222325n
      for (const byte of Buffer.from(text)) hash = ((hash ^ BigInt(byte)) * 0x100000001b3n) & (2n ** 64n - 1n)
      return hash.toString(16).padStart(16, '0')
    }
    for (const text of ['سلام 👋', 'half \ud83d', 'a'.repeat(999)]) expect(fnv1a64(text)).toBe(slow(text))
  })

  it('does not depend on the order of the book', () => {
    expect(bookDigest(book(9))).toBe(bookDigest(book(9).reverse()))
    expect(bookDigest(book(9))).not.toBe(bookDigest(book(9, 'x')))
  })
})

describe('a plan', () => {
  it('holds everything at first and then the changes', () => {
    const [first, second, third] = book(3)
    if (!first || !second || !third) throw new Error('three entries')
    const snapshot = snapshotOf([first, second])
    expect(planSync([], null)).toMatchObject({ full: true, base: null, items: [], digest: fnv1a64('') })
    const plan = planSync([{ ...second, firstName: 'New' }, third], snapshot)
    expect(plan).toMatchObject({ full: false, base: snapshot.digest, removed: [first.key] })
    expect(plan.items.map(({ phone }) => phone)).toEqual([second.key, third.key])
    expect(planSync([first, second], snapshot)).toMatchObject({ full: false, items: [], removed: [] })
  })

  it('keeps within what one upload may hold', () => {
    const small = book(MAX_ITEMS)
    expect(capBook(small)).toBe(small)
    const capped = planSync(book(6000), null)
    expect(capped.items).toHaveLength(MAX_ITEMS)
    expect(capped.set.at(-1)?.key).toBe(entry(MAX_ITEMS).key)
    expect(capped.digest).toBe(bookDigest(capped.set))
    // 52 bytes and three for each letter: 900000 hold 3719.
    expect(capBook(book(4000, '\u0800'.repeat(63)))).toHaveLength(Math.floor(900_000 / (52 + 3 * 63)))
    expect(planSync([], snapshotOf(book(MAX_ITEMS))).full).toBe(false)
    expect(planSync([], snapshotOf(book(MAX_ITEMS + 1))).full).toBe(true)
  })
})
