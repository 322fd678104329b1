import { isTextKey, type TextKey } from '@/i18n/text'
import { sentence } from './sentences'

/** Codes whose sentence does not stand under "auth.err.<code>". */
const CODE_TEXTS: Record<string, TextKey> = {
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
  username_same: 'uname.same',
  username_change_too_soon: 'uname.tooSoon',
  setup_expired: 'twofa.setupExpired',
  two_factor_on: 'twofa.isOn',
  signup_expired: 'auth.linkExpired',
  phone_taken: 'auth.linkTaken',
  account_has_phone: 'auth.linkHasPhone',
  too_young: 'auth.birthYoung',
  bad_birth_date: 'auth.birthBad',
  invalid_email: 'auth.abroadEmailNeeded',
  abroad_note: 'account.abroadNoteNeeded',
  invalid_contact: 'auth.err.invalid_phone',
  account_changed: 'auth.err.accountChanged',
  ticket_expired: 'comeBack.err.ticketExpired',
  account_deleted: 'comeBack.err.accountDeleted',
  account_disabled: 'comeBack.reactivateTitle',
  account_pending_deletion: 'comeBack.restoreTitle',
  confirm_username: 'removal.typeUsernameWrong',
  admin_account: 'removal.adminCannotDelete',
  owns_servers: 'removal.ownsServers',
  missing_permission: 'srv.errNoPermission',
  owner_only: 'srv.errOwnerOnly',
  password_change_required: 'account.mustChangeTitle',
  approval_pending: 'account.pendingTitle',
  contact_required: 'account.title',
}

type Extras = Record<string, unknown>
type Values = Record<string, string | number>

/** Ends a request or event: nothing changed, and this is why. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: { error: string; code?: string } & Extras,
  ) {
    super(body.error)
  }
}

/** Refuses with a sentence of the text tables and, where the app acts on one, a code word. */
export function refuse(status: number, textKey: TextKey, extras: Extras = {}, values: Values = {}): never {
  const wait: Values = typeof extras.retryAfterS === 'number' ? { s: extras.retryAfterS } : {}
  throw new Refusal(status, { error: sentence(textKey, { ...wait, ...values }), ...extras })
}

/** Refuses with a code word; the sentence follows from it. */
export function refuseCode(code: string, extras: Extras = {}, status = 400, values: Values = {}): never {
  return refuse(status, CODE_TEXTS[code] ?? textOfCode(code), { code, ...extras }, values)
}

export function badRequest(): never {
  return refuse(400, 'auth.err.badRequest')
}

function textOfCode(code: string): TextKey {
  const key = `auth.err.${code}`
  return isTextKey(key) ? key : 'auth.err.badRequest'
}
