import { expect, test } from 'vitest'
import type { ChatInfo } from '@/core/protocol'
import { daysLeft, readChatInfo, shownGroup } from './chatInfoRules'

const info = { name: 'Held', avatar: '/uploads/held.png' }

test.each([
  ['a group that left the list', undefined, { name: 'Held', avatar: '/uploads/held.png' }],
  ['a newer name', { name: 'New' }, { name: 'New', avatar: '/uploads/held.png' }],
  ['a removed picture', { name: '', avatar: null }, { name: 'Held', avatar: null }],
])('%s', (_, row, shown) => expect(shownGroup(row, info, 'Group')).toEqual(shown))

test('a group without any name is called a group', () => {
  expect(shownGroup(undefined, { name: '', avatar: null }, 'Group').name).toBe('Group')
})

const NOW = Date.UTC(2025, 0, 10, 12)
test.each([
  ['2025-01-12 00:00:00', 2],
  ['2025-01-11 23:00:00', 1],
  ['2025-01-01 00:00:00', 1],
  ['2025-01-13T12:00:00+00:00', 3],
  ['soon', 7],
  [undefined, 7],
])('a link that ends at %j lasts %i days', (end, days) => expect(daysLeft(end, NOW)).toBe(days))

test('members that are no records never reach the screen', () => {
  const answer = { type: 'group', members: [null, { id: 2, username: 'omid', bio: 7 }, { username: 'x' }, 7] }
  const { members, name, avatar } = readChatInfo(answer as unknown as ChatInfo)
  expect([members.map(({ id, bio }) => [id, bio]), name, avatar]).toEqual([[[2, null]], '', null])
  expect(readChatInfo({ type: 'private' } as ChatInfo).members).toEqual([])
})
