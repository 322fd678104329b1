import { beforeAll, expect, test } from 'vitest'
import type { User } from '@/core/protocol'
import { setLangPref } from '@/i18n/language'
import {
  cleanCode,
  gateOf,
  passwordStrength,
  reminderDue,
  socketRefusal,
  timeLeftText,
  userFromMe,
  withGate,
} from './accountGate'

const HOUR = 3_600_000
const user = { id: 1, username: 'sara', mustChangePassword: false, needsContact: false } as User

beforeAll(() => setLangPref('en'))

test('the password comes before all other gates', () => {
  expect(gateOf({ mustChangePassword: true, awaitingApproval: true, needsContact: true })).toBe('password')
  expect(gateOf({ mustChangePassword: false, awaitingApproval: true, needsContact: true })).toBe('approval')
  expect(gateOf(null)).toBeNull()
})

test('a gate known already changes nothing', () => {
  const held = withGate(user, 'contact_required')
  expect(gateOf(held)).toBe('contact')
  expect(withGate(held, 'contact_required')).toBe(held)
})

test.each([
  ['توکن نامعتبر', { kind: 'auth' }],
  ['approval_pending', { kind: 'gate', code: 'approval_pending' }],
  ['Approval_Pending', { kind: 'other' }],
  ['toString', { kind: 'other' }],
  [undefined, { kind: 'other' }],
])('a handshake refused with %s', (message, refusal) => {
  expect(socketRefusal(message)).toEqual(refusal)
})

test('a missing flag lifts the gate, and no secret reaches the record', () => {
  const held = { ...user, mustChangePassword: true, contactDeadline: '2027-01-01T00:00:00Z', bio: 'hi' }
  const reply = { username: 'sara2', token: 'a.b.c', deviceTrust: 'note', passwordWithoutCurrentS: 60 }
  expect(userFromMe(held, reply)).toEqual({
    ...user,
    username: 'sara2',
    bio: 'hi',
    awaitingApproval: false,
    contactDeadline: null,
    abroadStatus: null,
  })
})

test('codes may be typed in any digits', () => {
  expect(cleanCode('۱۲۳-۴۵۶۷')).toBe('123456')
  expect(cleanCode(' ٠٩ ab8')).toBe('098')
  expect(cleanCode(undefined)).toBe('')
})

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

test.each([
  ['', 0],
  ['abc', 1],
  ['abcdefgh', 1],
  ['Abcdefgh1', 3],
  ['Abcdefgh123!', 4],
])('strength of "%s" is %i', (password, strength) => {
  expect(passwordStrength(password)).toBe(strength)
})
