import { expect, it } from 'vitest'
import { ApiError } from '@/core/service/apiError'
import { formatDay, ownedServersOf, privacyPolicyUrl, removalBlocked, usernameMatches } from './removalRules'

it('writes the day of the device', () => {
  const day = new Date(2024, 2, 20, 23, 59)
  expect(formatDay(day, 'en')).toBe('Mar 20, 2024')
  expect(formatDay(day, 'fa')).toBe('\u2066۱۴۰۳/۰۱/۰۱\u2069')
  expect(formatDay(new Date(NaN), 'fa')).toBe('')
})

it.each([
  [' @Sara ', 'sara', true],
  ['@@sara', 'sara', false],
  ['', '', false],
  ['sara', null, false],
])('typed "%s" confirms the username %s: %s', (typed, username, matches) => {
  expect(usernameMatches(typed, username)).toBe(matches)
})

it('reads the servers in the way of a deletion, and skips what is none', () => {
  const servers = [{ id: 3, name: 'کوه' }, { id: 'x' }, null, { id: 4 }]
  const error = new ApiError('…', 400, 'owns_servers', null, { servers })
  const owned = [
    { id: 3, name: 'کوه' },
    { id: 4, name: '' },
  ]
  expect(ownedServersOf(error)).toEqual(owned)
  const info = { ownedServers: owned, isAdmin: false, graceDays: 14 }
  expect([removalBlocked('delete', info), removalBlocked('disable', info)]).toEqual([true, false])
})

it('leads to the policy in the language of the reader', () => {
  expect(privacyPolicyUrl('fa')).toMatch(/^https:\/\/[^/]+\/privacy$/)
  expect(privacyPolicyUrl('en', 'contacts')).toMatch(/^https:\/\/[^/]+\/en\/privacy#contacts$/)
})
