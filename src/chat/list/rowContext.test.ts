import { expect, test } from 'vitest'
import { startsGroup } from './rowContext'

const row = (senderId: number, createdAt: string, type: 'text' | 'system' = 'text') => ({
  senderId,
  createdAt,
  type,
})
const first = row(1, '2027-01-01 10:00:00')

test.each([
  ['right after', row(1, '2027-01-01 10:00:05'), first, false],
  ['exactly five minutes later', row(1, '2027-01-01 10:05:00'), first, false],
  ['a second more', row(1, '2027-01-01 10:05:01'), first, true],
  ['from someone else', row(2, '2027-01-01 10:00:05'), first, true],
  ['after a system line', row(1, '2027-01-01 10:00:05'), row(1, '2027-01-01 10:00:00', 'system'), true],
  ['the oldest', first, undefined, true],
])('%s', (_, message, older, starts) => expect(startsGroup(message, older)).toBe(starts))
