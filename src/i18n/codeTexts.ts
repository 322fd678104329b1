import { isTextKey, type TextKey } from './text'

/** What a refusal of the service says to the user, by its code. */
export type CodeTexts = Readonly<Record<string, TextKey>>

/** The text for a code; null, or `other`, for one that the table does not hold. */
export function codeKey(texts: CodeTexts, code: unknown): TextKey | null
export function codeKey(texts: CodeTexts, code: unknown, other: TextKey): TextKey
export function codeKey(texts: CodeTexts, code: unknown, other: TextKey | null = null): TextKey | null {
  return (typeof code === 'string' && Object.hasOwn(texts, code) && texts[code]) || other
}

/** Rules for names and passwords, which the app and the service both check. */
export const RULE_ERRORS = {
  username_space: 'rules.usernameSpace',
  username_persian: 'rules.usernamePersian',
  username_length: 'rules.usernameLength',
  username_chars: 'rules.usernameChars',
  username_digits: 'rules.usernameDigits',
  username_reserved: 'rules.usernameReserved',
  password_short: 'rules.passwordShort',
  password_long: 'rules.passwordLong',
  weak_password: 'rules.passwordWeak',
  password_has_username: 'rules.passwordHasUsername',
} as const satisfies CodeTexts

/** About accounts; these hold for every request. */
export const ACCOUNT_ERRORS: CodeTexts = {
  otp_wrong: 'auth.err.otp_wrong',
  otp_unknown: 'auth.err.otp_unknown',
  otp_expired: 'auth.err.otp_expired',
  otp_used: 'auth.err.otp_used',
  otp_attempts: 'auth.err.otp_attempts',
  otp_wait: 'auth.err.otp_wait',
  otp_locked: 'auth.err.otp_locked',
  otp_too_many: 'auth.err.otp_too_many',
  otp_delivery: 'auth.err.otp_delivery',
  sms_quota: 'auth.err.sms_quota',
  sms_down: 'auth.err.sms_down',
  no_channel: 'auth.err.no_channel',
  invalid_phone: 'auth.err.invalid_phone',
  invalid_contact: 'auth.err.invalid_phone',
  contact_taken: 'auth.err.contact_taken',
  contact_same: 'auth.err.contact_same',
  reauth_required: 'auth.err.reauth_required',
  wrong_password: 'auth.err.wrong_password',
  current_password_required: 'auth.err.current_password_required',
  temp_password_expired: 'auth.err.temp_password_expired',
  abroad_note: 'account.abroadNoteNeeded',
  too_young: 'auth.birthYoung',
  bad_birth_date: 'auth.birthBad',
  invalid_email: 'auth.abroadEmailNeeded',
  abroad_rejected: 'auth.err.abroad_rejected',
  has_phone: 'auth.err.has_phone',
  login_locked_new_devices: 'auth.err.login_locked_new_devices',
  login_throttled: 'auth.err.login_throttled',
  two_factor_required: 'auth.err.two_factor_required',
  two_factor_wrong: 'auth.err.two_factor_wrong',
  two_factor_locked: 'auth.err.two_factor_locked',
  two_factor_unavailable: 'auth.err.two_factor_unavailable',
  signup_expired: 'auth.linkExpired',
  phone_taken: 'auth.linkTaken',
  account_has_phone: 'auth.linkHasPhone',
  invite_required: 'auth.err.invite_required',
  username_taken: 'auth.err.username_taken',
  no_account: 'auth.err.no_account',
  phone_required: 'auth.err.phone_required',
  abroad_full: 'auth.err.abroad_full',
  ...RULE_ERRORS,
  confirm_username: 'removal.typeUsernameWrong',
  admin_account: 'removal.adminCannotDelete',
  owns_servers: 'removal.ownsServers',
  account_changed: 'auth.err.accountChanged',
  ticket_expired: 'comeBack.err.ticketExpired',
  account_deleted: 'comeBack.err.accountDeleted',
}

/** In a server. */
export const SERVER_ERRORS: CodeTexts = {
  missing_permission: 'srv.errNoPermission',
  owner_only: 'srv.errOwnerOnly',
}

/** On the way into a server. */
export const INVITE_ERRORS: CodeTexts = {
  ...SERVER_ERRORS,
  invalid: 'srv.errInviteInvalid',
  expired: 'srv.errInviteExpired',
  used_up: 'srv.errInviteUsedUp',
  banned: 'srv.errBanned',
  not_public: 'srv.errNotPublic',
}

/** For moving someone to another voice channel; 'srv.manage.moveErr' covers all other codes. */
export const MOVE_ERRORS: CodeTexts = {
  rate: 'srv.manage.moveErrRate',
  old_app: 'srv.manage.moveErrOldApp',
  target_no_access: 'srv.manage.moveErrNoAccess',
  not_in_channel: 'srv.manage.moveErrGone',
  not_found: 'srv.manage.moveErrGone',
  no_permission: 'srv.manage.moveErrPerm',
  full: 'srv.manage.moveErrFull',
  bot: 'srv.manage.moveErrBot',
}

/** 'mod.errFailed' covers all other codes. */
export const MOD_ERRORS: CodeTexts = {
  missing_permission: 'mod.errRolePerms',
  hierarchy: 'mod.errHierarchy',
  managed_role: 'mod.errManaged',
  admin: 'mod.errAdmin',
  bot: 'mod.errBot',
  self: 'mod.errSelf',
  bad_duration: 'mod.errFailed',
  too_many: 'pins.tooMany',
  rate: 'mod.errRate',
}

export const GROUP_ADD_ERRORS: CodeTexts = {
  banned: 'group.errBanned',
  not_friend: 'group.errNotFriend',
  privacy: 'group.errPrivacy',
}

export const CHANNEL_SEND_ERRORS: CodeTexts = {
  forbidden: 'channel.noSendPerm',
  missing_permission: 'channel.noSendPerm',
  not_member: 'channel.errNoAccess',
  empty: 'channel.errEmpty',
  invalid: 'channel.sendFailed',
}

export const CHANNEL_FILE_ERRORS: CodeTexts = {
  ...CHANNEL_SEND_ERRORS,
  forbidden: 'channel.errNoFilePerm',
  missing_permission: 'channel.errNoFilePerm',
}

export const REACTION_ERRORS: CodeTexts = {
  rate: 'chat.reactSlow',
  too_many: 'chat.reactTooMany',
  missing_permission: 'chat.reactNoPerm',
}

export const POKE_ERRORS: CodeTexts = {
  off: 'poke.off',
  rate: 'poke.rate',
  not_in_call: 'poke.notInCall',
  offline: 'poke.offline',
}

export const CONTACT_ERRORS: CodeTexts = {
  invalid_phone: 'contacts.badPhone',
  name_required: 'contacts.nameRequired',
}

export const CONTACT_INVITE_ERRORS: CodeTexts = {
  invite_limit: 'contacts.err.inviteLimit',
  invite_throttled: 'contacts.err.inviteThrottled',
  own_number: 'contacts.err.ownNumber',
  invalid_phone: 'contacts.err.invalidPhone',
}

export const REPORT_ERRORS: CodeTexts = {
  rate: 'abuse.rate',
  not_found: 'abuse.gone',
  bad_target: 'abuse.cantReport',
  own: 'abuse.cantReport',
  bad_reason: 'abuse.cantReport',
}

/** Of a report to the staff about the app itself. */
export const FEEDBACK_ERRORS: CodeTexts = { rate: 'report.rate', too_short: 'report.tooShort' }

/** For texts that are named after their codes; `others` have one that belongs elsewhere. */
function namedAfter(prefix: string, code: string, other: TextKey, others: readonly string[] = []): TextKey {
  const key = prefix + code
  return isTextKey(key) && !others.includes(code) ? key : other
}

export const musicErrorKey = (code: string) => namedAfter('music.err.', code, 'music.err.server')

export const commandErrorKey = (code: string) =>
  namedAfter('apps.err.', code, 'apps.err.server', ['expired', 'bad_values'])

/** For the buttons and menus of an app's message. */
export const clickErrorKey = (code: string) =>
  namedAfter('apps.err.', code, 'apps.err.server', ['forbidden', 'unknown_command', 'bad_option'])

/** Why the value of a command's option is refused; the text wants the option's `name`. */
export const optionErrorKey = (reason: string) => namedAfter('apps.why.', reason, 'apps.why.type')
