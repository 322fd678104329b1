import type { ContactFields, User } from '@/core/protocol'
import { asciiDigits } from '@/i18n/digits'
import { t, tp } from '@/i18n/text'
import { validFields } from './userRecord'

export type Gate = 'password' | 'approval' | 'contact'

type GateFlag = 'mustChangePassword' | 'awaitingApproval' | 'needsContact'

const FLAG_OF_CODE = {
  password_change_required: 'mustChangePassword',
  approval_pending: 'awaitingApproval',
  contact_required: 'needsContact',
} as const satisfies Record<string, GateFlag>

export type GateCode = keyof typeof FLAG_OF_CODE

const BAD_SESSION = ['توکن نامعتبر', 'دسترسی ندارید', 'احراز هویت الزامی است']

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

export function isGateCode(code: unknown): code is GateCode {
  return typeof code === 'string' && Object.hasOwn(FLAG_OF_CODE, code)
}

/** What keeps the user out of the app; of several gates the first. */
export function gateOf(user: Pick<User, GateFlag> | null): Gate | null {
  if (user?.mustChangePassword) return 'password'
  if (user?.awaitingApproval) return 'approval'
  return user?.needsContact ? 'contact' : null
}

/** The very same record when the gate is known already. */
export function withGate(user: User, code: GateCode): User {
  const flag = FLAG_OF_CODE[code]
  return user[flag] ? user : { ...user, [flag]: true }
}

export type SocketRefusal = { kind: 'auth' } | { kind: 'gate'; code: GateCode } | { kind: 'other' }

export function socketRefusal(message: unknown): SocketRefusal {
  if (isGateCode(message)) return { kind: 'gate', code: message }
  return { kind: BAD_SESSION.includes(String(message)) ? 'auth' : 'other' }
}

/** What a reply says of the user, without what it says of the session. */
export function profileFields(reply: object): Partial<User> {
  const fields: Record<string, unknown> = { ...reply }
  delete fields.token
  delete fields.deviceTrust
  return validFields(fields)
}

/** A flag that the reply lacks is lifted. */
export function userFromMe(user: User | null, reply: Partial<User>): User {
  const fields: Partial<User> & { passwordWithoutCurrentS?: number } = profileFields(reply)
  delete fields.passwordWithoutCurrentS
  return {
    ...(user as User),
    ...fields,
    mustChangePassword: Boolean(reply.mustChangePassword),
    needsContact: Boolean(reply.needsContact),
    awaitingApproval: Boolean(reply.awaitingApproval),
    contactDeadline: fields.contactDeadline || null,
    abroadStatus: reply.abroadStatus || null,
  }
}

export function userWithContacts(user: User, reply: Partial<ContactFields>): User {
  const { phone, email, contactDeadline } = validFields(reply)
  return {
    ...user,
    phone: phone || null,
    email: email || null,
    needsContact: Boolean(reply.needsContact),
    awaitingApproval: Boolean(reply.awaitingApproval),
    abroadStatus: reply.abroadStatus || null,
    contactDeadline: contactDeadline || null,
  }
}

/** A typed one-time code: six ASCII digits at most. */
export function cleanCode(input: unknown): string {
  return asciiDigits(String(input ?? ''))
    .replace(/[^0-9]/g, '')
    .slice(0, 6)
}

let tempPassword: string | null = null

/** Keeps the password just signed in with, so that the forced change need not ask for it again. */
export function holdTempPassword(password: string | null): void {
  tempPassword = password || null
}

export function takeTempPassword(): string | null {
  const held = tempPassword
  tempPassword = null
  return held
}

/** `laterAt`: when the reminder was last put off, 0 for never. */
export function reminderDue(
  deadline: string | null | undefined,
  hasPhone: boolean,
  now: number,
  laterAt: number,
): boolean {
  const end = deadline && !hasPhone ? Date.parse(deadline) : NaN
  if (!(end > now)) return false
  const interval = end - now < DAY_MS ? HOUR_MS : 6 * HOUR_MS
  return laterAt === 0 || now - laterAt >= interval
}

export function timeLeftText(ms: number): string {
  const hours = Math.floor(ms / HOUR_MS)
  if (hours < 1) return t('account.graceSoon')
  if (hours < 24) return tp('account.hours', hours)
  return t('account.graceDaysHours', {
    days: tp('account.days', Math.floor(hours / 24)),
    hours: tp('account.hours', hours % 24),
  })
}

/** 0 for no password, else 1 to 4. */
export function passwordStrength(password: string): number {
  if (!password) return 0
  const points = [
    password.length >= 8,
    password.length >= 12,
    /[a-z]/.test(password) && /[A-Z]/.test(password),
    /[0-9]/.test(password),
    /[^A-Za-z0-9]/.test(password),
  ].filter(Boolean).length
  return Math.min(4, Math.max(1, password.length < 8 ? points - 1 : points))
}
