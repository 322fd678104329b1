import { ACCOUNT_ERRORS } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'
import { sentence } from './sentences'

const CODE_TEXTS: Readonly<Record<string, TextKey>> = {
  ...ACCOUNT_ERRORS,
  username_same: 'uname.same',
  username_change_too_soon: 'uname.tooSoon',
  setup_expired: 'twofa.setupExpired',
  two_factor_on: 'twofa.isOn',
  account_disabled: 'comeBack.reactivateTitle',
  account_pending_deletion: 'comeBack.restoreTitle',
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
  return refuse(status, CODE_TEXTS[code] ?? 'auth.err.badRequest', { code, ...extras }, values)
}

export function badRequest(): never {
  return refuse(400, 'auth.err.badRequest')
}
