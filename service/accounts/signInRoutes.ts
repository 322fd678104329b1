/*
 * Builds the routes that turn a password, a sent code or a confirmed number into a session. A code
 * takes two requests: one makes a challenge in `codes`, the next hands its id and the typed code
 * to `checkCode`. Between other steps a ticket in `tickets` carries what was already proved, and
 * it is dropped once its step is through or its tries are spent. The paths meet in `signIn`,
 * except that a number without an account gets a signup ticket, which registering or
 * `/auth/phone/link` then uses.
 */
import type { AuthOptions, CodeChannel, LoginChallenge, Session } from '@/core/protocol'
import { refuse, refuseCode } from '../base/refusal'
import type { OpenRoutes, Visit } from '../base/routes'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { findAccount, mobileOf } from './accounts'
import type { CodePurpose, CodeRequest } from './codes'
import { deviceName, isolated, writeOfficial } from './officialChat'
import { checkLoginPassword, settleDeletion, signIn } from './signIn'
import { passesTwoFactor, twoFactorTriesLeft } from './twoFactor'

/** Signing in by password, code or number, and the steps that may follow. */
export function signInRoutes(service: Service): OpenRoutes {
  const { codes, tickets } = service

  return {
    'GET /auth/options': (): AuthOptions => {
      const { sms, email, phoneSignupRequired, signup } = service.options
      // When `signup` is null its key is left out, not sent as null.
      return { sms, email, phoneSignupRequired, ...(signup ? { signup } : {}) }
    },

    'POST /auth/login': (visit) => {
      const identifier = visit.body.optionalText('identifier', 300)?.trim()
      // A blank identifier is trimmed to nothing and refused here too. The password is only tested
      // for presence, since `checkLoginPassword` gets the whole visit.
      if (!identifier || !visit.body.optionalText('password', 1000)) refuse(400, 'login.required')
      const account = checkLoginPassword(service, findAccount(service.world, identifier), visit)
      return signIn(service, account, visit, { method: 'password' })
    },

    'POST /auth/login/code': (visit): LoginChallenge => {
      const account = findAccount(service.world, visit.body.text('identifier', 300))
      if (!account) refuseCode('no_account')
      const channels = codeChannels(service, account)
      // Without `via` the first open channel is taken, so the order in `codeChannels` decides.
      // With channels sms and app, `via` becomes sms and `others` is app alone; with no channel it
      // stays undefined and is refused below.
      const via = visit.body.has('via') ? visit.body.oneOf('via', ['sms', 'email', 'app']) : channels[0]
      const others = channels.filter((channel) => channel !== via)
      if (!via || !channels.includes(via)) refuseCode('no_channel', { others })
      const { phone, email, id: userId } = account.user
      const { challenge, code } = codes.make({ purpose: 'login', via, phone, email, userId })
      // A code for the app is written into the account's official chat, where devices already
      // signed in can show it.
      if (via === 'app') {
        const device = isolated(deviceName(visit.device))
        writeOfficial(service, account, 'chat.svc.loginCode', { code, device, ip: isolated(visit.ip) })
      }
      return { ...challenge, via, others }
    },

    'POST /auth/login/code/verify': (visit) => {
      const request = checkCode(service, 'login', visit)
      const account = service.world.accounts.get(request.userId ?? 0)
      if (!account) refuseCode('otp_unknown')
      // Codes by email and by app are both recorded as `code`; only SMS keeps a name of its own.
      return signIn(service, account, visit, { method: request.via === 'sms' ? 'sms' : 'code' })
    },

    'POST /auth/2fa/login': (visit) => {
      const ticket = visit.body.text('ticket', 100)
      const { userId, method = 'password' } = tickets.read('two-factor', ticket)
      const account = service.world.accounts.get(userId ?? 0)
      if (!account) refuseCode('ticket_expired')
      if (!passesTwoFactor(service, account, visit.body)) {
        const attemptsLeft = twoFactorTriesLeft(service, account)
        // The try that uses up the last one also ends the ticket, so the client has to begin again
        // at the first step. Until then the same ticket serves for another attempt.
        if (attemptsLeft === 0) tickets.drop(ticket)
        refuseCode('two_factor_wrong', { attemptsLeft })
      }
      tickets.drop(ticket)
      return signIn(service, account, visit, { method, confirmed: true })
    },

    'POST /auth/account/reactivate': (visit) => comeBack(service, visit, 'reactivate'),
    'POST /auth/account/restore': (visit) => comeBack(service, visit, 'restore'),

    'POST /auth/phone/start': ({ body }) => {
      const phone = mobileOf(body.text('phone', 60)) ?? refuseCode('invalid_phone')
      if (!service.options.sms) refuseCode('no_channel')
      // No account is looked up yet, hence the null `userId`; the verify step finds one by the
      // number.
      return codes.make({ purpose: 'phone', via: 'sms', phone, userId: null }).challenge
    },

    'POST /auth/phone/verify': (visit) => {
      const phone = checkCode(service, 'phone', visit).phone ?? refuseCode('otp_unknown')
      const account = findAccount(service.world, phone)
      if (account) return signIn(service, account, visit, { method: 'sms' })
      const inviter = service.world.accounts.get(service.world.invitedBy.get(phone) ?? 0)?.user
      // The ticket keeps the number in its full form, while the answer shows the local one.
      return {
        signupTicket: tickets.make('signup', { phone }),
        phone: localPhone(phone),
        canCreate: maySignUp(service, phone),
        ...(inviter && { invitedBy: { username: inviter.username, displayName: inviter.displayName } }),
      }
    },

    'POST /auth/phone/link': (visit): Session => {
      const ticket = visit.body.text('signupTicket', 100)
      const phone = tickets.read('signup', ticket, 'signup_expired').phone ?? refuseCode('signup_expired')
      const known = findAccount(service.world, visit.body.text('identifier', 300))
      const account = checkLoginPassword(service, known, visit)
      if (account.user.phone) refuseCode('account_has_phone')
      if (findAccount(service.world, phone)) refuseCode('phone_taken')
      // Signing in comes before the ticket is dropped and the number added, so a refusal here
      // leaves both as they were.
      const session = signIn(service, account, visit, { method: 'password' })
      // The number is not added while the password must change. The ticket is kept, so linking can
      // be tried again until it expires.
      if (account.user.mustChangePassword) return { ...session, phoneLinked: false }
      tickets.drop(ticket)
      addPhone(service, account, phone)
      // `addPhone` changed the user after the session was built, so the fresh fields are laid over
      // the older ones.
      return { ...session, user: { ...session.user, ...account.user }, phoneLinked: true }
    },
  }
}

export function checkCode(
  service: Service,
  purpose: CodePurpose,
  { body }: Pick<Visit, 'body'>,
): CodeRequest {
  // A missing `challengeId` becomes an empty text and goes on to the check, whereas a missing
  // `code` is a bad request.
  return service.codes.check(purpose, String(body.raw('challengeId') ?? ''), body.text('code', 40))
}

/** Puts a confirmed number on an account, which opens its gates. */
export function addPhone(service: Service, account: Account, phone: string): void {
  // Changes the user object in place, so whoever holds this account sees the number and the
  // cleared fields at once.
  Object.assign(account.user, {
    phone,
    needsContact: false,
    awaitingApproval: false,
    contactDeadline: null,
    abroadStatus: null,
  })
  writeOfficial(service, account, 'chat.svc.phoneAdded', { value: isolated(localPhone(phone)) })
}

/** Once the open places are taken, a number needs an invitation. */
export function maySignUp({ options, world }: Service, phone: string | null): boolean {
  const { signup } = options
  // Without a signup limit anyone may join. With `invitesOnly` the remaining places do not count;
  // with 0 remaining and `invitesOnly` false, only an invited number gets in.
  const isOpen = !signup || (!signup.invitesOnly && signup.remaining > 0)
  return isOpen || (phone !== null && world.invitedBy.has(phone))
}

function localPhone(phone: string): string {
  // Turns +989127000001 into 09127000001; a number with another prefix stays as it is.
  return phone.replace(/^\+98/, '0')
}

/**
 * The order of the pushes matters, as the login route takes the first channel by default. The app
 * counts only while the account has a session.
 */
function codeChannels(service: Service, account: Account): CodeChannel[] {
  const channels: CodeChannel[] = []
  if (service.options.sms && account.user.phone !== null) channels.push('sms')
  if (service.options.email && account.user.email !== null) channels.push('email')
  if (service.sessions.ofUser(account.user.id).length > 0) channels.push('app')
  return channels
}

function comeBack(service: Service, visit: Visit, kind: 'reactivate' | 'restore'): Session {
  const ticket = visit.body.text('ticket', 100)
  const account = service.world.accounts.get(service.tickets.read(kind, ticket).userId ?? 0)
  if (!account) refuseCode('ticket_expired')
  // Has to run before the state is read, so that the checks below see what it settled.
  settleDeletion(service, account)
  if (account.state === 'deleted') refuseCode('account_deleted')
  service.tickets.drop(ticket)
  // `kind` only picks which ticket is accepted; either one revives both states. An account in
  // neither state is simply signed in.
  if (account.state === 'disabled' || account.state === 'deleting') {
    account.state = 'active'
    account.deleteAt = null
  }
  return signIn(service, account, visit, { method: 'password', confirmed: true })
}
