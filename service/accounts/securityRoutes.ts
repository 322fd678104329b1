import {
  LIMITS,
  type RecoveryCodes,
  type TwoFactor,
  type TwoFactorSetup,
  type UsernameState,
} from '@/core/protocol'
import { DAY, isoOf, MINUTE } from '../base/clock'
import { refuseCode } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import { newRecoveryCodes, newTotpSecret, totpFits } from '../base/secrets'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { checkCurrentPassword, endOtherSessions } from './accountRoutes'
import { checkUsername } from './accountRules'
import { accountByUsername, plainDigits } from './accounts'
import { passesTwoFactor, twoFactorTriesLeft } from './twoFactor'

const SETUP_MS = 10 * MINUTE

/** The username, the second factor, and leaving for good. */
export function securityRoutes(service: Service): Routes {
  const checkSecondFactor = ({ me, body }: Call) => {
    if (passesTwoFactor(service, me, body)) return
    refuseCode('two_factor_wrong', { attemptsLeft: twoFactorTriesLeft(service, me) })
  }

  return {
    'GET /auth/username': ({ me }): UsernameState => {
      const next = nextUsernameChange(service, me)
      return {
        mayChange: next === null,
        nextChangeAt: next,
        days: LIMITS.usernameChangeDays,
        passwordNeeded: true,
      }
    },

    'POST /auth/username': (call) => {
      const { me, session, body } = call
      const username = body.text('username', 200)
      checkUsername(username)
      if (username === me.user.username) refuseCode('username_same')
      const nextChangeAt = nextUsernameChange(service, me)
      if (nextChangeAt) {
        refuseCode('username_change_too_soon', { nextChangeAt }, 400, { date: nextChangeAt.slice(0, 10) })
      }
      if (!body.has('currentPassword')) refuseCode('current_password_required')
      checkCurrentPassword(service, call)
      const holder = accountByUsername(service.world, username)
      if (holder && holder !== me) refuseCode('username_taken')
      me.user.username = username
      me.usernameChangedAt = service.clock.now()
      service.live.tell([me.user.id], 'account:username', { username })
      return { user: { id: me.user.id, username }, token: service.sessions.renew(session, me) }
    },

    'GET /auth/2fa': ({ me }) => twoFactorState(service, me),

    'POST /auth/2fa/setup': (call): TwoFactorSetup => {
      const { me, body } = call
      if (!service.options.twoFactor) refuseCode('two_factor_unavailable')
      if (me.twoFactor) refuseCode('two_factor_on')
      if (!body.has('currentPassword')) refuseCode('reauth_required')
      checkCurrentPassword(service, call)
      const secret = newTotpSecret()
      me.twoFactorSetup = { secret, until: service.clock.now() + SETUP_MS }
      return { secret, uri: `otpauth://totp/Tavik:${me.user.username}?secret=${secret}&issuer=Tavik` }
    },

    'POST /auth/2fa/enable': ({ me, body }): RecoveryCodes => {
      const setup = me.twoFactorSetup
      const now = service.clock.now()
      if (!setup || setup.until < now) refuseCode('setup_expired')
      if (!totpFits(setup.secret, plainDigits(body.text('code', 40)), now)) refuseCode('two_factor_wrong')
      me.twoFactorSetup = null
      return renewRecoveryCodes(me, setup.secret)
    },

    'POST /auth/2fa/recovery-codes': (call): RecoveryCodes => {
      const { me } = call
      if (!me.twoFactor) refuseCode('setup_expired')
      checkSecondFactor(call)
      return renewRecoveryCodes(me, me.twoFactor.secret)
    },

    'POST /auth/2fa/disable': (call): TwoFactor => {
      checkCurrentPassword(service, call)
      checkSecondFactor(call)
      call.me.twoFactor = null
      return twoFactorState(service, call.me)
    },

    'GET /auth/account/removal': ({ me }) => ({
      ownedServers: ownedServers(service, me),
      isAdmin: me.isAdmin,
      graceDays: LIMITS.deletionGraceDays,
    }),

    'POST /auth/account/disable': (call) => {
      checkCurrentPassword(service, call)
      call.me.state = 'disabled'
      endOtherSessions(service, call.me, null)
    },

    'POST /auth/account/delete': (call) => {
      const { me, body } = call
      checkCurrentPassword(service, call)
      const typed = body.text('confirmUsername', 200).trim().replace(/^@/, '').toLowerCase()
      if (typed !== me.user.username.toLowerCase()) refuseCode('confirm_username')
      if (me.isAdmin) refuseCode('admin_account')
      const servers = ownedServers(service, me)
      if (servers.length > 0) refuseCode('owns_servers', { servers })
      me.state = 'deleting'
      me.deleteAt = service.clock.time(LIMITS.deletionGraceDays * DAY)
      endOtherSessions(service, me, null)
    },
  }
}

function nextUsernameChange(service: Service, { usernameChangedAt }: Account): string | null {
  if (usernameChangedAt === null) return null
  const next = usernameChangedAt + LIMITS.usernameChangeDays * DAY
  return next > service.clock.now() ? isoOf(next) : null
}

function twoFactorState(service: Service, { twoFactor }: Account): TwoFactor {
  return {
    available: service.options.twoFactor,
    enabled: twoFactor !== null,
    recoveryCodesLeft: twoFactor?.recoveryCodes.length ?? 0,
  }
}

function renewRecoveryCodes(account: Account, secret: string): RecoveryCodes {
  const recoveryCodes = newRecoveryCodes()
  account.twoFactor = { secret, recoveryCodes }
  return { recoveryCodes: [...recoveryCodes], recoveryCodesLeft: recoveryCodes.length }
}

function ownedServers(service: Service, account: Account): { id: number; name: string }[] {
  return [...service.world.communities.values()]
    .filter((community) => community.ownerId === account.user.id)
    .map(({ id, name }) => ({ id, name }))
}
