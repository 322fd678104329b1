import { withoutJoiners } from '@/i18n/sentences'
import { getLang } from '@/i18n/langState'
import { faText, t, type TextKey, type TextVars } from '@/i18n/text'

interface KnownText {
  key: TextKey
  vars?: TextVars
}

const KEY_OF_CODE: Readonly<Record<string, TextKey>> = {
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
  confirm_username: 'removal.typeUsernameWrong',
  admin_account: 'removal.adminCannotDelete',
  owns_servers: 'removal.ownsServers',
  account_changed: 'auth.err.accountChanged',
  ticket_expired: 'comeBack.err.ticketExpired',
  account_deleted: 'comeBack.err.accountDeleted',
}

/** Keys whose Persian text the service sends word for word as the reason of a refusal. */
const SERVER_WORDED: readonly TextKey[] = [
  'auth.err.badLogin',
  'login.required',
  'session.banned',
  'auth.err.wrong_password',
  'auth.err.samePassword',
  'auth.err.passwordLength',
  'auth.err.passwordRefused',
  'auth.err.nameLong',
  'auth.err.nameInvalid',
  'auth.err.bioLong',
  'auth.err.server',
  'auth.err.busy',
  'auth.err.tooMany',
  'auth.err.badRequest',
  'auth.err.accountChanged',
  'auth.err.uploadsBusy',
  'auth.err.uploadQuota',
  'auth.err.diskFull',
  'auth.err.badImage',
  'auth.err.noImage',
  'removal.err.passwordTries',
  'removal.err.tooMany',
  'error.noAccess',
  'error.notFound',
  'error.userNotFound',
  'error.userInvalid',
  'error.userIdInvalid',
  'error.idInvalid',
  'error.nothingToChange',
  'error.noChanges',
  'error.nameInvalid',
  'error.nameNeeded',
  'error.fileTooBig',
  'error.fileType',
  'error.noFile',
  'error.uploadFailed',
  'error.imageOnly',
  'chats.errNotFound',
  'chats.errCannotMessage',
  'friends.errUsernameNeeded',
  'friends.errSelf',
  'friends.errUnblockFirst',
  'friends.errAlready',
  'friends.errSendFailed',
  'friends.errRequestNotFound',
  'friends.errNotRecipient',
  'friends.errNotPending',
  'friends.requestAlreadySent',
  'friends.requestMutual',
  'group.errNotFound',
  'group.errAlreadyMember',
  'group.errNotMember',
  'group.errCannotAdd',
  'group.errRemoveSelf',
  'group.errOwnerRemoves',
  'group.errOwnerBans',
  'group.errOwnerLink',
  'group.errOwnerDeletes',
  'group.errNameNeeded',
  'group.errNameLong',
  'group.errMembersInvalid',
  'group.errNotBanned',
  'group.errYouBanned',
  'group.errInviteInvalid',
  'group.errBanned',
  'group.errNotFriend',
  'group.errPrivacy',
  'srv.errNotFound',
  'srv.errNotMember',
  'srv.errMemberNotFound',
  'srv.errChannelNotFound',
  'srv.errMaxServers',
  'srv.errRoleRank',
  'srv.errOwnerNoBan',
  'srv.errOwnerNoKick',
  'srv.errInviteCode',
  'srv.errJoinFailed',
  'srv.errCreateFailed',
  'srv.errInviteFailed',
  'srv.errInvitesFull',
  'srv.errOwnerOnly',
  'srv.errBanned',
  'srv.errNotPublic',
  'srv.errInviteUsedUp',
  'srv.errInviteExpired',
  'srv.errInviteInvalid',
]

const GROUP_FULL = /^گروه پر است؛ حداکثر ([0-9۰-۹]+) عضو$/
const BARE_STATUS = /^HTTP \d{3}$/
const PERSIAN_SCRIPT = /[\u0600-\u06ff]/

let keyOfSentence: Map<string, TextKey> | undefined

function sentences(): Map<string, TextKey> {
  keyOfSentence ??= new Map(SERVER_WORDED.map((key) => [withoutJoiners(faText(key)), key]))
  return keyOfSentence
}

function numberOf(digits: string): number {
  return Number(digits.replace(/[۰-۹]/g, (digit) => String(digit.charCodeAt(0) - 0x06f0)))
}

export function serverTextKey(text: string): KnownText | null {
  const sentence = withoutJoiners(text.trim())
  const key = sentences().get(sentence)
  if (key) return { key }
  const limit = GROUP_FULL.exec(sentence)?.[1]
  return limit ? { key: 'group.errFull', vars: { n: numberOf(limit) } } : null
}

/** A sentence of the service as the user may read it: Persian words never show in the English interface. */
export function serverWordsText(text: string | null | undefined, fallback: string): string {
  if (!text || BARE_STATUS.test(text)) return fallback
  if (getLang() === 'fa') return text
  const known = serverTextKey(text)
  if (known) return t(known.key, known.vars)
  return PERSIAN_SCRIPT.test(text) ? fallback : text
}

const ownEntry = (table: Readonly<Record<string, TextKey>> | undefined, code: string) =>
  table && Object.hasOwn(table, code) ? table[code] : undefined

const numberIn = (failure: Error, field: 'status' | 'retryAfterS'): number | null => {
  const value: unknown = Reflect.get(failure, field)
  return typeof value === 'number' ? value : null
}

/** The text for a failed request; `codes` are the caller's own texts for codes of the service. */
export function apiErrorText(
  failure: unknown,
  fallback: string,
  codes?: Readonly<Record<string, TextKey>>,
): string {
  if (!(failure instanceof Error) || !numberIn(failure, 'status')) return fallback
  const code: unknown = Reflect.get(failure, 'code')
  if (getLang() === 'en' && typeof code === 'string' && !BARE_STATUS.test(failure.message)) {
    const key = ownEntry(codes, code) ?? ownEntry(KEY_OF_CODE, code)
    if (key) return t(key, { s: Math.round(numberIn(failure, 'retryAfterS') ?? 0) })
  }
  return serverWordsText(failure.message, fallback)
}

export function formErrorText(failure: unknown): string {
  const offline = failure instanceof Error && numberIn(failure, 'status') === 0
  return apiErrorText(failure, t(offline ? 'error.network' : 'common.error'))
}
