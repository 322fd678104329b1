import { afterEach, beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import {
  badgeNum,
  channelMentionCount,
  chatBadgeCount,
  chatRowBadge,
  serverBadgeCount,
  unreadTotals,
} from './badgeRules'
import { aConversation } from './testRecords'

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
  useLangStore.setState({ lang: 'fa' })
  expect(badgeNum(100)).toBe('۹۹+')
})

test('unread messages go before a mark by hand', () => {
  const badge = (more: object) => chatRowBadge({ ...aConversation({ id: 1 }), ...more }, NOW)
  expect(badge({})).toBeNull()
  expect(badge({ manualUnread: true })).toEqual({ kind: 'dot' })
  expect(badge({ manualUnread: true, unreadCount: 3, mutedUntil: 'forever' })).toEqual({
    kind: 'count',
    muted: true,
  })
})

test('counts no more mentions than a badge holds', () => {
  expect(channelMentionCount({ mentionCount: 150, unreadCount: 1 }, false)).toBe(99)
  expect(channelMentionCount({ mentionCount: 150, unreadCount: 0 }, false)).toBe(0)
  expect(channelMentionCount({ mentionCount: 150, unreadCount: 1 }, true)).toBe(0)
})
