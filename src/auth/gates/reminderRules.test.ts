import { beforeAll, expect, test } from 'vitest'
import { setLangPref } from '@/i18n/language'
import { reminderDue, timeLeftText } from './reminderRules'

const HOUR = 3_600_000

beforeAll(() => setLangPref('en'))

test.each([
  ['two days left, put off five hours ago', 48, 5, false],
  ['two days left, put off six hours ago', 48, 6, true],
  ['less than a day left, put off an hour ago', 23, 1, true],
  ['past', -1, 6, false],
])('reminder: %s', (_, hoursLeft, hoursSince, due) => {
  const now = Date.parse('2027-01-10T00:00:00Z')
  const deadline = new Date(now + hoursLeft * HOUR).toISOString()
  expect(reminderDue(deadline, false, now, now - hoursSince * HOUR)).toBe(due)
  expect(reminderDue(deadline, true, now, 0)).toBe(false)
})

test('no reminder without a readable deadline', () => {
  expect([reminderDue(null, false, 1, 0), reminderDue('soon', false, 1, 0)]).toEqual([false, false])
})

test('says how much time is left', () => {
  expect(timeLeftText(25 * HOUR)).toBe('1 day and 1 hour')
  expect(timeLeftText(5 * HOUR)).toBe('5 hours')
  expect(timeLeftText(-5)).toBe(timeLeftText(59 * 60_000))
})
