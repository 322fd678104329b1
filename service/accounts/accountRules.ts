import { LIMITS } from '@/core/protocol'
import { refuseCode } from '../base/refusal'

const RESERVED = /^(?:deleted_.*|admin|administrator|tavik|support|system|moderator|everyone|here)$/i
const TOO_SIMPLE = /^(?:0?123456789?0?|password\d*|qwerty\d*|abc123|111222|iloveyou|654321)$/i
const EMAIL = /^[^\s@]+@[^\s@]+\.[a-z]{2,}$/i
const YOUNGEST = 13

/** Refuses a username that breaks a rule. */
export function checkUsername(username: string): void {
  if (/\s/.test(username)) refuseCode('username_space')
  if (/[\u0600-\u06ff]/.test(username)) refuseCode('username_persian')
  if (username.length < LIMITS.usernameMin || username.length > LIMITS.username) refuseCode('username_length')
  if (!/^\w+$/.test(username)) refuseCode('username_chars')
  if (/^\d{7,}$/.test(username)) refuseCode('username_digits')
  if (RESERVED.test(username)) refuseCode('username_reserved')
}

export function checkPassword(password: string, username: string): void {
  if (password.length < LIMITS.passwordMin) refuseCode('password_short')
  if (password.length > LIMITS.password) refuseCode('password_long')
  if (TOO_SIMPLE.test(password) || new Set(password).size < 3) refuseCode('weak_password')
  if (password.toLowerCase().includes(username.toLowerCase())) refuseCode('password_has_username')
}

/** `birthDate`: "2013-12-17". */
export function checkBirthDate(birthDate: string, nowMs: number): void {
  const born = /^\d{4}-\d\d-\d\d$/.test(birthDate) ? new Date(`${birthDate}T00:00:00Z`) : null
  const isReal = born !== null && !Number.isNaN(born.getTime()) && born.toISOString().startsWith(birthDate)
  if (!isReal || born.getTime() > nowMs || born.getUTCFullYear() < 1900) refuseCode('bad_birth_date')
  const oldEnough = new Date(born)
  oldEnough.setUTCFullYear(oldEnough.getUTCFullYear() + YOUNGEST)
  if (oldEnough.getTime() > nowMs) refuseCode('too_young')
}

export function isEmail(text: string): boolean {
  return text.length <= 254 && EMAIL.test(text)
}
