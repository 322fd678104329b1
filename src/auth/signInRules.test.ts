import { describe, expect, it } from 'vitest'
import { ApiError } from '@/core/service/apiError'
import {
  cleanPhoneInput,
  cleanRecoveryCode,
  gateStepOf,
  iranMobileOf,
  looksLikeNumber,
  recoveryComplete,
  twoFactorEnds,
} from './signInRules'

const refused = (code: string, data: object = {}) => new ApiError('…', 403, code, null, data)

describe('a refused sign-in', () => {
  it.each([
    [
      refused('two_factor_required', { twoFactorTicket: 't', expiresInS: 300 }),
      { kind: 'twoFactor', ticket: 't', expiresInS: 300 },
    ],
    [
      refused('two_factor_required', { twoFactorTicket: 't', expiresInS: -1 }),
      { kind: 'twoFactor', ticket: 't', expiresInS: null },
    ],
    [
      refused('account_disabled', { reactivateTicket: 't' }),
      { kind: 'reactivate', ticket: 't', deleteAfter: null },
    ],
    [
      refused('account_pending_deletion', { restoreTicket: 't', deleteAfter: '2027-01-09 10:00:00' }),
      { kind: 'restore', ticket: 't', deleteAfter: '2027-01-09 10:00:00' },
    ],
    [
      refused('account_pending_deletion', { restoreTicket: 't', deleteAfter: 12 }),
      { kind: 'restore', ticket: 't', deleteAfter: null },
    ],
    [refused('two_factor_required', { twoFactorTicket: '' }), null],
    [refused('account_disabled'), null],
    [refused('otp_wrong', { twoFactorTicket: 't' }), null],
    [new Error('offline'), null],
    [undefined, null],
  ])('%o asks for %o', (error, step) => {
    expect(gateStepOf(error)).toEqual(step)
  })

  it.each([
    [refused('two_factor_wrong', { attemptsLeft: 1 }), false],
    [refused('two_factor_wrong', { attemptsLeft: 0 }), true],
    [refused('two_factor_wrong', { attemptsLeft: null }), true],
    [refused('two_factor_wrong'), false],
    [refused('two_factor_locked'), true],
    [refused('ticket_expired'), true],
    [new ApiError('network', 0), false],
  ])('%o ends the second step: %s', (error, ends) => {
    expect(twoFactorEnds(error)).toBe(ends)
  })
})

it.each([
  ['KHANE ABRHA', 'khaneabrha', true],
  ['khane-abrha', 'khane-abrha', true],
  ['khane-abrhaa', 'khane-abrha', true],
  ['i1l0o-ab', '-ab', false],
])('a recovery code typed as %s', (typed, kept, whole) => {
  expect(cleanRecoveryCode(typed)).toBe(kept)
  expect(recoveryComplete(kept)).toBe(whole)
})

it.each([
  ['0912 345 6789', '09123456789'],
  ['\u200e+98-912-345-6789', '09123456789'],
  ['۰۰۹۸۹۱۲۳۴۵۶۷۸۹', '09123456789'],
  ['912.345.6789', '09123456789'],
  ['02112345678', null],
  ['091234567890', null],
  [9123456789, null],
])('the mobile number in %s is %s', (typed, number) => {
  expect(iranMobileOf(typed)).toBe(number)
})

it.each([
  ['+98 912+345', '+98 912345'],
  ['۰۹۱۲ ab+', '0912 '],
  ['0912 345 6789 0123 45', '0912 345 6789 012'],
])('a phone field turns %s into %s', (typed, kept) => {
  expect(cleanPhoneInput(typed)).toBe(kept)
})

it.each([
  ['0912-345 6789', true],
  ['۰۹۱۲۳۴۵۶۷۸۹', true],
  ['a0912345678', false],
  ['0912345678_', false],
  ['123456789', false],
])('%s looks like a number: %s', (typed, number) => {
  expect(looksLikeNumber(typed)).toBe(number)
})
