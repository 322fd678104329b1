import { LIMITS, type Device, type User } from '@/core/protocol'
import { DAY, timeOf } from '../base/clock'
import { refuse, refuseCode } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import { hashPassword } from '../base/secrets'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { checkPassword } from './accountRules'
import { nameOf, setStatus } from './accounts'
import { deviceName, isolated, writeOfficial } from './officialChat'
import type { Session } from './sessions'
import { isPassword, sessionAnswer } from './signIn'

const TOKEN_AGE_MS = DAY

/** The choices of each setting that a user changes by itself. */
const SETTINGS: { [K in keyof User]?: readonly User[K][] } = {
  findByPhone: ['everyone', 'contacts', 'nobody'],
  callPrivacy: ['everyone', 'friends', 'nobody'],
  groupAddPrivacy: ['friends', 'nobody'],
  phoneVisibility: ['nobody', 'friends', 'everyone'],
  dmPrivacy: ['everyone', 'friends'],
  friendRequestPrivacy: ['everyone', 'mutual', 'nobody'],
  readReceipts: [true, false],
  pokes: [true, false],
  contactJoinNotify: [true, false],
}

/** The signed-in user's own record, password and devices. */
export function accountRoutes(service: Service): Routes {
  return {
    'GET /auth/me': ({ me, session }) => {
      const isOld = service.clock.now() - session.issuedAt >= TOKEN_AGE_MS
      return { ...me.user, ...(isOld ? { token: service.sessions.renew(session, me) } : {}) }
    },

    'PUT /auth/profile': (call) => {
      const { me, body } = call
      if (body.has('newPassword')) return changePassword(service, call)
      if (body.has('status')) {
        setStatus(service, me, body.oneOf('status', ['online', 'busy', 'offline']))
        return me.user
      }
      if (body.has('displayName') || body.has('bio')) changeNames(call)
      else changeSetting(call)
      return me.user
    },

    'POST /auth/logout': ({ session }) => {
      service.sessions.end(session)
      service.live.closeSession(session.id)
    },

    'GET /auth/sessions': ({ me, session }): { sessions: Device[] } => ({
      sessions: service.sessions.ofUser(me.user.id).map((other) => ({
        id: other.id,
        current: other.id === session.id,
        ...other.device,
        activeNow: other.id === session.id || service.live.isSessionConnected(other.id),
        lastActive: timeOf(other.lastActive),
        ip: other.ip,
      })),
    }),

    'DELETE /auth/sessions/:id': ({ me, params }) => {
      const id = params.id('id')
      const ended = service.sessions.ofUser(me.user.id).find((other) => other.id === id)
      if (!ended) refuse(404, 'error.notFound')
      endSession(service, ended)
    },
  }
}

/** Ends a session from outside: its device learns it, then loses its connection. */
export function endSession(service: Service, session: Session): void {
  service.sessions.end(session)
  service.live.tellSession(session.id, 'session:revoked')
  service.live.closeSession(session.id)
}

export function endOtherSessions(service: Service, account: Account, kept: Session | null): void {
  for (const session of service.sessions.ofUser(account.user.id))
    if (session !== kept) endSession(service, session)
}

/** Asks for the current password. A wrong one never ends the session: 400, not 401. */
export function checkCurrentPassword(service: Service, { me, body }: Pick<Call, 'me' | 'body'>): void {
  const key = `password:${me.user.id}`
  if (service.tries.count(key, DAY / 96) >= service.options.wrongPasswordsAllowed) {
    refuse(429, 'removal.err.passwordTries', { retryAfterS: 900 })
  }
  if (isPassword(me, body.optionalText('currentPassword', 1000) ?? '')) return
  service.tries.add(key)
  refuseCode('wrong_password')
}

function changePassword(service: Service, call: Call): object {
  const { me, session, body, device, ip } = call
  const isFresh = session.newPasswordUntil > service.clock.now()
  if (body.has('currentPassword')) checkCurrentPassword(service, call)
  else if (!isFresh) refuseCode('current_password_required')
  const expiry = me.temporaryPasswordUntil
  if (expiry !== null && expiry <= service.clock.time()) refuseCode('temp_password_expired')
  const password = body.text('newPassword', 1000)
  checkPassword(password, me.user.username)
  if (isPassword(me, password)) refuse(400, 'auth.err.samePassword')
  me.passwordHash = hashPassword(password)
  me.passwordVersion += 1
  me.temporaryPasswordUntil = null
  me.user.mustChangePassword = false
  session.newPasswordUntil = 0
  endOtherSessions(service, me, session)
  writeOfficial(service, me, 'chat.svc.passwordChanged', {
    device: isolated(deviceName(device)),
    ip: isolated(ip),
  })
  service.sessions.renew(session, me)
  const { token, user } = sessionAnswer(service, me, session)
  return { ...user, token }
}

function changeNames({ me, body }: Call): void {
  const name = body.optionalText('displayName')?.trim() ?? nameOf(me)
  const bio = body.has('bio') ? (body.optionalText('bio')?.trim() ?? '') : (me.user.bio ?? '')
  if (name === '') refuse(400, 'auth.err.nameInvalid')
  if ([...name].length > LIMITS.displayName) refuse(400, 'auth.err.nameLong')
  if ([...bio].length > LIMITS.bio) refuse(400, 'auth.err.bioLong')
  me.user.displayName = name
  me.user.bio = bio || null
}

function changeSetting({ me, body }: Call): void {
  const name = body.names().find((key) => Object.hasOwn(SETTINGS, key))
  if (name === undefined) refuse(400, 'error.nothingToChange')
  const choices: readonly unknown[] = SETTINGS[name as keyof User] ?? []
  if (!choices.includes(body.raw(name))) refuse(400, 'auth.err.badRequest')
  Object.assign(me.user, { [name]: body.raw(name) })
}
