import { LIMITS } from '@/core/protocol'
import { RULE_ERRORS } from '@/i18n/codeTexts'
import { asciiDigits } from '@/i18n/digits'
import { t } from '@/i18n/text'
import { WEAK_PASSWORDS } from './weakPasswords'

export const USERNAME_MIN = LIMITS.usernameMin
export const USERNAME_MAX = LIMITS.username

/** The service refuses with the same codes. */
type RuleCode = keyof typeof RULE_ERRORS

const RUNS = [
  '01234567890',
  'abcdefghijklmnopqrstuvwxyz',
  'qwertyuiop',
  'asdfghjkl',
  'zxcvbnm',
  '1qaz2wsx3edc4rfv5tgb',
  '1q2w3e4r5t6y7u8i9o0p',
  'qazwsxedcrfvtgbyhnujmikolp',
].flatMap((run) => [run, [...run].reverse().join('')])

export const isRuleCode = (value: unknown): value is RuleCode =>
  typeof value === 'string' && Object.hasOwn(RULE_ERRORS, value)

export const ruleText = (code: RuleCode | null): string | null => (code ? t(RULE_ERRORS[code]) : null)

/** What the field keeps while the user types. */
export const cleanUsernameInput = (text: string): string => asciiDigits(text).replace(/\s/g, '').toLowerCase()

/** The first rule that a new username breaks. */
export function usernameProblem(name: string): RuleCode | null {
  if (/\s/.test(name)) return 'username_space'
  if (/[\u0600-\u06ff\u0750-\u077f\ufb50-\ufdff\ufe70-\ufeff]/.test(name)) return 'username_persian'
  if (name.length < USERNAME_MIN || name.length > USERNAME_MAX) return 'username_length'
  if (/[^A-Za-z0-9_]/.test(name)) return 'username_chars'
  if (/^[0-9]{7,}$/.test(name)) return 'username_digits'
  return /^deleted_/i.test(name) ? 'username_reserved' : null
}

const partOfRun = (text: string): boolean => text.length >= 3 && RUNS.some((run) => run.includes(text))

/** A run stays weak with one or, in a longer password, two characters before or after it. */
function isNearlyRun(password: string): boolean {
  const spare = Math.min(2, Math.max(0, password.length - 6))
  return Array.from({ length: spare + 1 }, (_, cut) => [
    password.slice(cut),
    password.slice(0, password.length - cut),
  ]).some((parts) => parts.some(partOfRun))
}

function isWeak(password: string): boolean {
  return (
    new Set(password).size < 3 ||
    /^(.{1,4})\1+$/s.test(password) ||
    isNearlyRun(password) ||
    WEAK_PASSWORDS.has(password)
  )
}

/** The first rule that a new password breaks. */
export function passwordProblem(password: string, { username = '' } = {}): RuleCode | null {
  if (password.length < LIMITS.passwordMin) return 'password_short'
  if (password.length > LIMITS.password) return 'password_long'
  const lower = password.toLowerCase()
  if (isWeak(lower)) return 'weak_password'
  return username.length >= 3 && lower.includes(username.toLowerCase()) ? 'password_has_username' : null
}

/** 0 to 4, whether or not a rule is broken. */
export function signupStrength(password: string): number {
  return [
    password.length >= 6,
    password.length >= 10,
    /[A-Z]/.test(password) && /[a-z]/.test(password),
    /[0-9]/.test(password) && /[^A-Za-z0-9]/.test(password),
  ].filter(Boolean).length
}
