/*
 * Checks the second step of signing in and limits wrong guesses. Failures are counted in
 * `service.tries` under one key per user, shared by app codes and recovery codes, and a success
 * clears them.
 */
import { HOUR } from '../base/clock'
import type { Fields } from '../base/fields'
import { refuseCode } from '../base/refusal'
import { totpFits } from '../base/secrets'
import type { Service } from '../base/service'
import type { Account, TwoFactorKey } from '../base/world'
import { plainDigits } from './accounts'

const TRIES = 5

/** Takes a code of the authenticator app, or a recovery code, which works once. */
export function passesTwoFactor(service: Service, account: Account, body: Fields): boolean {
  const { twoFactor } = account
  // An account without two-factor set up passes without a code.
  if (!twoFactor) return true
  // Comes before the code is looked at, so even a right one is refused while locked.
  if (twoFactorTriesLeft(service, account) === 0) refuseCode('two_factor_locked', { retryAfterS: 3600 }, 429)
  const recoveryCode = body.optionalText('recoveryCode', 40)
  const passes =
    recoveryCode === null
      ? totpFits(twoFactor.secret, plainDigits(body.text('code', 40)), service.clock.now())
      : spendRecoveryCode(twoFactor, recoveryCode)
  if (passes) service.tries.forget(triesKey(account))
  else service.tries.add(triesKey(account))
  return passes
}

export function twoFactorTriesLeft(service: Service, account: Account): number {
  // With 3 failures within the hour 2 tries are left; with 7 it is 0, not -2.
  return Math.max(0, TRIES - service.tries.count(triesKey(account), HOUR))
}

function triesKey(account: Account): string {
  return `two-factor:${account.user.id}`
}

function spendRecoveryCode(key: TwoFactorKey, typed: string): boolean {
  // Case and separators do not count: `AB12-CD34` and `ab12 cd34` both become `ab12cd34`.
  const plain = (code: string) => code.toLowerCase().replace(/[^a-z0-9]/g, '')
  const left = key.recoveryCodes.filter((code) => plain(code) !== plain(typed))
  const isKnown = left.length < key.recoveryCodes.length
  key.recoveryCodes = left
  return isKnown
}
