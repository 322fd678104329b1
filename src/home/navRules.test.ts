import { afterEach, beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { aConversation } from '@/messaging/testRecords'
import { badgeNum, chatBadgeCount, navBottomPad, serverBadgeCount, tabLabel, unreadTotals } from './navRules'

const NOW = Date.UTC(2025, 5, 1, 12)

beforeEach(() => useLangStore.setState({ lang: 'en' }))
afterEach(() => useLangStore.setState({ lang: 'fa' }))

test.each([
  // unread, mentions, muted until, in a chat, in a server
  [5, 2, null, 5, 5],
  [4, 7, null, 4, 7],
  [5, 2, 'forever', 2, 2],
  [2, 5, 'forever', 2, 5],
  [0, 3, 'forever', 0, 3],
  [5, 2, '2025-06-01 13:00:00', 2, 2],
  [5, 2, '2025-06-01 11:00:00', 5, 5],
  [5, 2, 'some day', 5, 5],
  [undefined, undefined, null, 0, 0],
])('%s unread with %s mentions, muted until %s', (unreadCount, mentionCount, mutedUntil, chat, server) => {
  const row = { unreadCount, mentionCount, mutedUntil }
  expect([chatBadgeCount(row, NOW), serverBadgeCount(row, NOW)]).toEqual([chat, server])
})

test('what the user wrote down and what the service tells never call for attention', () => {
  const rows = [
    aConversation({ id: 1, unreadCount: 2 }),
    aConversation({ id: 2, type: 'group', unreadCount: 3 }),
    aConversation({ id: 3, isSaved: true, unreadCount: 10 }),
    aConversation({ id: 4, isService: true, unreadCount: 20 }),
  ]
  expect(unreadTotals(rows, undefined, NOW)).toEqual({ dm: 5, server: 0 })
})

test('large counts are cut, in the digits of the language', () => {
  expect([badgeNum(99), badgeNum(100), badgeNum(20, 9)]).toEqual(['99', '99+', '9+'])
  expect([tabLabel('Servers', 0), tabLabel('Servers', 120)]).toEqual(['Servers', 'Servers (99+)'])
  useLangStore.setState({ lang: 'fa' })
  expect(badgeNum(100)).toBe('۹۹+')
})

test('the bar keeps clear of the edge', () => {
  expect([navBottomPad(), navBottomPad(0), navBottomPad(24.4)]).toEqual([6, 6, 24])
})
