import { expect, test } from 'vitest'
import { awayToSend, base64UrlDecode, isDeviceId, isXiaomiFamily, makeDeviceId } from './deviceRules'

test('a device id has 16 to 64 characters of its alphabet', () => {
  const good = ['A'.repeat(16), 'aZ09_-'.repeat(10), 'b'.repeat(64), makeDeviceId()]
  const bad = ['A'.repeat(15), 'b'.repeat(65), `${'A'.repeat(20)}.`, 1234567890123456, null]
  expect(good.map(isDeviceId)).toEqual(good.map(() => true))
  expect(bad.map(isDeviceId)).toEqual(bad.map(() => false))
})

test('a new id uses the whole alphabet', () => {
  expect(makeDeviceId(() => 0)).toBe('A'.repeat(32))
  expect(makeDeviceId(() => 0.999)).toBe('_'.repeat(32))
})

test('the service is told once per change', () => {
  expect(awayToSend({ away: false, told: null, connected: true })).toBe(false)
  expect(awayToSend({ away: true, told: false, connected: true })).toBe(true)
  expect(awayToSend({ away: true, told: true, connected: true })).toBeNull()
  expect(awayToSend({ away: true, told: false, connected: false })).toBeNull()
})

test('reads Base64 in both alphabets', () => {
  const text = '{"name":"سلام 🐈","iat":1700000000}?>'
  const plain = Buffer.from(text).toString('base64')
  expect(base64UrlDecode(plain)).toBe(text)
  expect(base64UrlDecode(Buffer.from(text).toString('base64url'))).toBe(text)
  expect(base64UrlDecode('ab c')).toBeNull()
  expect(base64UrlDecode('ab*c')).toBeNull()
  expect(base64UrlDecode(Buffer.from([0xff, 0x41]).toString('base64'))).toBe('\u00ffA')
})

test('knows the family by maker or brand', () => {
  expect(isXiaomiFamily(' XIAOMI ', null)).toBe(true)
  expect(isXiaomiFamily(null, 'POCO')).toBe(true)
  expect(isXiaomiFamily('Pocophone', '')).toBe(false)
})
