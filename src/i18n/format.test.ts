import { beforeEach, describe, expect, it } from 'vitest'
import {
  dayKey,
  formatClock,
  formatDateSeparator,
  formatFileSize,
  formatLastSeen,
  formatPing,
  formatRelative,
  getInitials,
  newerSeen,
  nowUtcString,
  parseUtc,
} from './format'
import { useLangStore } from './langState'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

// Noon of a Wednesday, wherever the test runs.
const now = new Date(2025, 2, 12, 12, 0, 0)
const ago = (ms: number) => new Date(now.getTime() - ms).toISOString()
const local = (...parts: [number, number, number, number, number]) => new Date(...parts).toISOString()

beforeEach(() => useLangStore.setState({ lang: 'en' }))

it.each<[unknown, string | undefined]>([
  ['2025-03-01 14:05:09', '2025-03-01T14:05:09.000Z'],
  ['2025-03-01T14:05:09', '2025-03-01T14:05:09.000Z'],
  ['2025-03-01T14:05:09+03:30', '2025-03-01T10:35:09.000Z'],
  ['2025-03-01T14:05:09Z', '2025-03-01T14:05:09.000Z'],
  ['', undefined],
  ['soon', undefined],
  [1_740_837_909, undefined],
])('reads %s', (text, iso) => expect(parseUtc(text as string)?.toISOString()).toBe(iso))

describe('labels of lists', () => {
  it.each([
    [-MINUTE, 'now'],
    [30_000, 'now'],
    [59 * MINUTE, '59m ago'],
    [60 * MINUTE, '11:00'],
    [6 * DAY + 23 * HOUR, 'Wed'],
    [7 * DAY, '2025/03/05'],
  ])('%i ms ago', (ms, label) => expect(formatRelative(ago(ms), now)).toBe(label))

  it('is the Gregorian date in Persian digits', () => {
    useLangStore.setState({ lang: 'fa' })
    expect(formatRelative(ago(7 * DAY), now)).toBe('۲۰۲۵/۰۳/۰۵')
  })
})

describe('days', () => {
  it.each([
    [local(2025, 2, 11, 23, 59), 'Yesterday'],
    [local(2025, 2, 11, 0, 1), 'Yesterday'],
    [local(2025, 2, 10, 23, 59), 'Monday'],
    [local(2025, 2, 5, 12, 0), 'Mar 5, 2025'],
    [local(2025, 2, 13, 1, 0), 'Mar 13, 2025'],
  ])('%s', (time, label) => expect(formatDateSeparator(time, now)).toBe(label))

  it('are those of the phone', () => {
    expect(dayKey(local(2025, 0, 5, 0, 0))).toBe('2025-0-5')
    expect(dayKey(local(2025, 0, 5, 23, 59))).toBe('2025-0-5')
  })
})

it.each([
  [0, 'just now'],
  [23 * HOUR, '23h ago'],
  [24 * HOUR, 'yesterday'],
  [47 * HOUR, 'yesterday'],
  [48 * HOUR, '2d ago'],
  [29 * DAY, '4w ago'],
  [364 * DAY, '12mo ago'],
  [365 * DAY, 'long ago'],
])('says when someone was last seen (%i ms)', (ms, text) => expect(formatLastSeen(ago(ms), now)).toBe(text))

it('prefers the later time and keeps its form', () => {
  expect(newerSeen('2025-03-01 10:00:00', '2025-03-01T11:00:00Z')).toBe('2025-03-01T11:00:00Z')
  expect(newerSeen('2025-03-01 10:00:00', '2025-03-01T10:00:00Z')).toBe('2025-03-01 10:00:00')
  expect(newerSeen('x', '2025-03-01 10:00:00')).toBe('2025-03-01 10:00:00')
  expect(newerSeen('2025-03-01 10:00:00', null)).toBe('2025-03-01 10:00:00')
})

it.each([
  [0, ''],
  [500, '500.0 B'],
  [1023, '1023.0 B'],
  [1024, '1.0 KB'],
  [1280, '1.3 KB'],
  [1_048_575, '1024.0 KB'],
  [1024 ** 4, '1024.0 GB'],
])('words %i bytes', (size, text) => expect(formatFileSize(size)).toBe(text))

it('keeps Latin digits in pings', () => {
  useLangStore.setState({ lang: 'fa' })
  expect(formatPing(12.5)).toBe('\u206613 ms\u2069')
  expect(formatPing(-4)).toBe('\u20660 ms\u2069')
})

it.each([
  ['  ', '?'],
  [null, '?'],
  ['sara', 's'],
  ['Sara  Amini Rad', 'SA'],
  ['👩‍🚀 Sara', '👩S'],
])('takes the initials of %s', (name, initials) => expect(getInitials(name)).toBe(initials))

it('has no words for a time that cannot be read', () => {
  const labels = [formatRelative('x', now), formatClock(null), dayKey('x'), formatDateSeparator('', now)]
  expect(labels).toEqual(['', '', '', ''])
})

it('writes a time in the form of the service', () => {
  expect(nowUtcString(Date.UTC(2025, 0, 2, 3, 4, 5, 678))).toBe('2025-01-02 03:04:05')
})
