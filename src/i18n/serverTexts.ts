import { t, tp, type TextKey } from './text'

type Refusals = Readonly<Record<string, TextKey>>

/** Why an action in a server was refused, by the service's code. */
export const SERVER_REFUSALS: Refusals = {
  missing_permission: 'srv.errNoPermission',
  owner_only: 'srv.errOwnerOnly',
}

export const JOIN_REFUSALS: Refusals = {
  ...SERVER_REFUSALS,
  invalid: 'srv.errInviteInvalid',
  expired: 'srv.errInviteExpired',
  used_up: 'srv.errInviteUsedUp',
  banned: 'srv.errBanned',
  not_public: 'srv.errNotPublic',
}

/** For moving someone to another voice channel; 'srv.manage.moveErr' covers all other codes. */
export const MOVE_REFUSALS: Refusals = {
  rate: 'srv.manage.moveErrRate',
  old_app: 'srv.manage.moveErrOldApp',
  target_no_access: 'srv.manage.moveErrNoAccess',
  not_in_channel: 'srv.manage.moveErrGone',
  not_found: 'srv.manage.moveErrGone',
  no_permission: 'srv.manage.moveErrPerm',
  full: 'srv.manage.moveErrFull',
  bot: 'srv.manage.moveErrBot',
}

/** How long a server can be muted, in minutes; null is without an end. */
export const SERVER_MUTE_MINUTES = [15, 60, 180, 480, 1440, null] as const

export function muteLengthText(minutes: number | null): string {
  if (minutes === null) return t('srv.muteForever')
  return minutes < 60 ? t('srv.muteMinutes', { n: minutes }) : tp('srv.muteHours', minutes / 60)
}
