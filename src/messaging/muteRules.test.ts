import { expect, it } from 'vitest'
import { isMuted, muteEndMs } from './muteRules'

it('reads mutes without a zone as UTC', () => {
  expect(muteEndMs('2025-01-02 12:00:00')).toBe(Date.UTC(2025, 0, 2, 12))
  expect(muteEndMs('2025-01-02T12:00:00+03:30')).toBe(Date.UTC(2025, 0, 2, 8, 30))
  expect(muteEndMs('soon')).toBe(0)
  expect(isMuted('forever')).toBe(true)
  expect(isMuted(null)).toBe(false)
  expect(isMuted('2025-01-02 12:00:00', Date.UTC(2025, 0, 2, 12))).toBe(false)
})
