import { expect, it } from 'vitest'
import { nowUtcString } from '@/i18n/format'
import { useLangStore } from '@/i18n/language'
import { isMuted, muteEndMs, muteHint, nextMuteEnd } from './muteRules'

const now = new Date(2025, 0, 1, 12).getTime()
const inHours = (hours: number) => nowUtcString(now + hours * 3_600_000)

it('reads mutes without a zone as UTC', () => {
  expect(muteEndMs('2025-01-02 12:00:00')).toBe(Date.UTC(2025, 0, 2, 12))
  expect(muteEndMs('2025-01-02T12:00:00+03:30')).toBe(Date.UTC(2025, 0, 2, 8, 30))
  expect(muteEndMs('soon')).toBe(0)
  expect(isMuted('forever')).toBe(true)
  expect(isMuted(null)).toBe(false)
  expect(isMuted('2025-01-02 12:00:00', Date.UTC(2025, 0, 2, 12))).toBe(false)
})

it('finds the mute that ends next', () => {
  const mutes = ['forever', inHours(-1), inHours(2), inHours(1)].map((mutedUntil) => ({ mutedUntil }))
  expect(nextMuteEnd(mutes, now)).toBe(now + 3_600_000)
  expect(nextMuteEnd([{ mutedUntil: 'forever' }], now)).toBe(Infinity)
})

it.each([
  [inHours(-1), ''],
  ['forever', 'Muted'],
  [inHours(3), '15:00'],
  [inHours(20), 'tomorrow'],
])('tells of a mute until %s by "%s"', (mute, words) => {
  useLangStore.setState({ lang: 'en' })
  const hint = muteHint(mute, now)
  expect(words ? hint : !hint).toBeTruthy()
  expect(hint).toContain(words)
})
