import { refusalOf } from '@/auth/refusal'
import type { AuthOptions, CodeChannel, Session, SignupTicket } from '@/core/protocol'
import { asciiDigits } from '@/i18n/digits'
import { normalizeIranMobile } from '@/messaging/people/phoneBookRules'
import { comeBackEnds, comeBackStepOf, type ComeBackStep } from './removalRules'

interface TwoFactorStep {
  kind: 'twoFactor'
  ticket: string
  expiresInS: number | null
}

/** A step that a refused sign-in asks for; its ticket finishes that sign-in. */
export type GateStep = TwoFactorStep | ComeBackStep

export const AUTH_OPTIONS_FALLBACK: AuthOptions = { sms: false, email: false, phoneSignupRequired: false }

const RECOVERY_FIELD_MAX = 11
const RECOVERY_LENGTH = 10
const PHONE_FIELD_MAX = 17
const CHANNELS: readonly unknown[] = ['app', 'sms', 'email'] satisfies CodeChannel[]

export function twoFactorStepOf(error: unknown): TwoFactorStep | null {
  const { code, data } = refusalOf(error)
  const ticket = data.twoFactorTicket
  if (code !== 'two_factor_required' || typeof ticket !== 'string' || !ticket) return null
  const seconds = Number(data.expiresInS)
  return { kind: 'twoFactor', ticket, expiresInS: Number.isFinite(seconds) && seconds > 0 ? seconds : null }
}

export const gateStepOf = (error: unknown): GateStep | null => twoFactorStepOf(error) ?? comeBackStepOf(error)

/** Whether the sign-in must start over after this refusal of the second factor. */
export function twoFactorEnds(error: unknown): boolean {
  const { code, data } = refusalOf(error)
  if (code === 'two_factor_wrong') return data.attemptsLeft !== undefined && Number(data.attemptsLeft) === 0
  return code === 'two_factor_locked' || comeBackEnds(error)
}

/** Recovery codes have no i, l, o, 0 and 1, which look alike. */
export const cleanRecoveryCode = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^a-hjkmnp-z2-9-]/g, '')
    .slice(0, RECOVERY_FIELD_MAX)

export const recoveryComplete = (code: string): boolean => code.replaceAll('-', '').length === RECOVERY_LENGTH

/** An Iranian mobile number as it is written in the country: "0" and ten digits. */
export const iranMobileOf = (value: unknown): string | null =>
  normalizeIranMobile(value)?.replace('+98', '0') ?? null

export function cleanPhoneInput(text: string): string {
  const typed = asciiDigits(text).replace(/[^0-9+ ]/g, '')
  const plus = typed.startsWith('+') ? '+' : ''
  return (plus + typed.replaceAll('+', '')).slice(0, PHONE_FIELD_MAX)
}

/** Whether a typed identifier is rather a phone number than a name. */
export function looksLikeNumber(value: unknown): boolean {
  const text = String(value ?? '')
  return !/[a-z@_]/i.test(text) && asciiDigits(text).replace(/[^0-9]/g, '').length >= 10
}

export const isSignupTicket = (reply: Session | SignupTicket): reply is SignupTicket =>
  'signupTicket' in reply && typeof reply.signupTicket === 'string'

/** Where the code of a forgotten password goes when it cannot be texted. */
export function forgotFallback(channels: unknown): 'email' | 'app' | null {
  const offered: unknown[] = Array.isArray(channels) ? channels : []
  if (offered.includes('email')) return 'email'
  return offered.includes('app') ? 'app' : null
}

/** The ways to send a code that the app knows. */
export const readChannels = (list: unknown): CodeChannel[] =>
  Array.isArray(list)
    ? list.filter((channel: unknown): channel is CodeChannel => CHANNELS.includes(channel))
    : []

export function otherChannelsOf(error: unknown): CodeChannel[] {
  const { code, data } = refusalOf(error)
  return code === 'no_channel' ? readChannels(data.others) : []
}

export const maySetPasswordNow = (reply: Session): boolean => Number(reply.user.passwordWithoutCurrentS) > 0

export function usernameVerdict(reply: { available?: boolean; code?: string }): {
  free: boolean
  code: string | null
} {
  if (reply.available) return { free: true, code: null }
  return { free: false, code: reply.code ?? 'username_taken' }
}

/** Both times in ms. */
export const secondsLeft = (end: number, now: number): number => Math.max(0, Math.ceil((end - now) / 1000))
