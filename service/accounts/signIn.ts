import type { Session as SessionAnswer } from '@/core/protocol'
import { HOUR, MINUTE } from '../base/clock'
import type { Fields } from '../base/fields'
import { refuse, refuseCode } from '../base/refusal'
import type { Visit } from '../base/routes'
import { passwordFits, randomText } from '../base/secrets'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { deviceName, isolated, writeOfficial } from './officialChat'
import type { Session } from './sessions'
import { TICKET_S, type SignInMethod } from './tickets'

const WRONG_PER_ADDRESS = 50
/** How long a new password needs no old one after a code by SMS. */
const NEW_PASSWORD_MS = 10 * MINUTE

interface SignInStep {
  method: SignInMethod
  /** The second factor was shown, or the account has just been made. */
  confirmed?: boolean
}

/** Opens a session, unless the account asks for another step first. */
export function signIn(service: Service, account: Account, visit: Visit, step: SignInStep): SessionAnswer {
  settleDeletion(service, account)
  if (account.state === 'banned') refuse(403, 'session.banned')
  if (account.state === 'deleted') refuseCode('account_deleted')
  const userId = account.user.id
  if (account.twoFactor && !step.confirmed) {
    const twoFactorTicket = service.tickets.make('two-factor', { userId, method: step.method })
    refuseCode('two_factor_required', { twoFactorTicket, expiresInS: TICKET_S })
  }
  if (account.state === 'disabled') {
    refuseCode('account_disabled', { reactivateTicket: service.tickets.make('reactivate', { userId }) })
  }
  if (account.state === 'deleting') {
    const restoreTicket = service.tickets.make('restore', { userId })
    refuseCode('account_pending_deletion', { restoreTicket, deleteAfter: account.deleteAt })
  }
  return openSession(service, account, visit, step)
}

/** The answer that signs a device in. */
export function sessionAnswer(service: Service, account: Account, session: Session): SessionAnswer {
  const freshS = Math.ceil((session.newPasswordUntil - service.clock.now()) / 1000)
  return {
    token: session.token,
    user: { ...account.user, ...(freshS > 0 ? { passwordWithoutCurrentS: freshS } : {}) },
  }
}

/** Checks a password at the door; too many wrong ones close it to devices that are not known. */
export function checkLoginPassword(service: Service, account: Account | null, visit: Visit): Account {
  const { tries, options } = service
  const address = `login:${visit.ip}`
  if (tries.count(address, 10 * MINUTE) >= WRONG_PER_ADDRESS)
    refuseCode('login_throttled', { retryAfterS: 600 }, 429)
  const key = `login:${account?.user.id ?? 0}`
  if (
    account &&
    !isKnownDevice(account, visit.body) &&
    tries.count(key, HOUR) >= options.wrongPasswordsAllowed
  ) {
    refuseCode('login_locked_new_devices', { retryAfterS: 3600 }, 429)
  }
  const fits = account !== null && isPassword(account, visit.body.text('password', 1000))
  if (fits) {
    tries.forget(key)
    return account
  }
  tries.add(address)
  tries.add(key)
  if (account && tries.count(key, HOUR) === options.wrongPasswordsAllowed) {
    writeOfficial(service, account, 'chat.svc.lockout')
  }
  return refuse(401, 'auth.err.badLogin')
}

export function isPassword(account: Account, password: string): boolean {
  return account.passwordHash !== '' && passwordFits(password, account.passwordHash)
}

/** Past its day of grace an account is gone for good. */
export function settleDeletion(service: Service, account: Account): void {
  if (account.state === 'deleting' && account.deleteAt !== null && account.deleteAt <= service.clock.time()) {
    account.state = 'deleted'
  }
}

function openSession(service: Service, account: Account, visit: Visit, step: SignInStep): SessionAnswer {
  const isFirst = account.deviceNotes.size === 0
  const isKnown = isKnownDevice(account, visit.body)
  const session = service.sessions.start(account, visit.device, visit.ip)
  if (step.method === 'sms') session.newPasswordUntil = service.clock.now() + NEW_PASSWORD_MS
  const deviceTrust = randomText()
  account.deviceNotes.add(deviceTrust)
  if (!isFirst && !isKnown) {
    writeOfficial(service, account, 'chat.svc.newLogin', {
      device: isolated(deviceName(visit.device)),
      ip: isolated(visit.ip),
      method: sentence(step.method === 'password' ? 'chat.svc.methodPassword' : 'chat.svc.methodCode'),
    })
  }
  return { ...sessionAnswer(service, account, session), deviceTrust }
}

function isKnownDevice(account: Account, body: Fields): boolean {
  const notes = body.has('deviceTrust') ? body.list('deviceTrust', 10) : []
  return notes.some((note) => typeof note === 'string' && account.deviceNotes.has(note))
}
