/*
 * Makes and checks account secrets: salted scrypt hashes of passwords, random texts and recovery
 * codes, and time-based one-time codes. Hashing and checking share COST and the "salt.key" form in
 * hex, so a change to either stops stored hashes from matching.
 */
import { createHmac, randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'

const COST = { N: 1024, r: 8, p: 1 }
const BASE32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'
const RECOVERY_SIGNS = 'abcdefghjkmnpqrstuvwxyz23456789'
const TOTP_STEP_S = 30

export function hashPassword(password: string): string {
  const salt = randomBytes(8)
  return `${salt.toString('hex')}.${scryptSync(password, salt, 32, COST).toString('hex')}`
}

/**
 * Needs a hash made by hashPassword: timingSafeEqual throws on unequal lengths, so a key that is
 * not 32 bytes raises an error instead of giving false.
 */
export function passwordFits(password: string, hash: string): boolean {
  const [salt = '', key = ''] = hash.split('.')
  const expected = Buffer.from(key, 'hex')
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'hex'), 32, COST), expected)
}

export function randomText(bytes = 18): string {
  return randomBytes(bytes).toString('base64url')
}

export function randomDigits(count: number): string {
  // Padding keeps leading zeros: 57 with a count of 4 becomes "0057".
  return String(randomInt(10 ** count)).padStart(count, '0')
}

export function randomSigns(signs: string, count: number): string {
  return Array.from({ length: count }, () => signs[randomInt(signs.length)]).join('')
}

export function newRecoveryCodes(): string[] {
  return Array.from(
    { length: 10 },
    () => `${randomSigns(RECOVERY_SIGNS, 5)}-${randomSigns(RECOVERY_SIGNS, 5)}`,
  )
}

export function newTotpSecret(): string {
  return randomSigns(BASE32, 32)
}

/** The code an authenticator app shows at that time. */
export function totpCode(secret: string, atMs: number): string {
  const counter = Buffer.alloc(8)
  counter.writeBigUInt64BE(BigInt(Math.floor(atMs / 1000 / TOTP_STEP_S)))
  const digest = createHmac('sha1', base32Bytes(secret)).update(counter).digest()
  // The low four bits give an offset of 0 to 15, so the four bytes read from there stay within the
  // 20 of a SHA-1 digest.
  const offset = digest.readUInt8(digest.length - 1) & 15
  return String((digest.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0')
}

/** One step to either side forgives a clock that is off. */
export function totpFits(secret: string, code: string, atMs: number): boolean {
  return [0, -1, 1].some((steps) => totpCode(secret, atMs + steps * TOTP_STEP_S * 1000) === code)
}

function base32Bytes(text: string): Buffer {
  // Each sign stands for five bits, so 32 signs give 20 bytes; leftover bits short of a byte are
  // dropped.
  const bits = [...text].map((sign) => BASE32.indexOf(sign).toString(2).padStart(5, '0')).join('')
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => parseInt(byte, 2)))
}
