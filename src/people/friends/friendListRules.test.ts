import { expect, test } from 'vitest'
import type { Friendship } from '@/core/protocol'
import {
  friendItems,
  type FriendLists,
  friendsEmptyKey,
  type FriendTab,
  typedUsername,
} from './friendListRules'

const link = (id: number, displayName: string, isOnline = false): Friendship => ({
  id: 100 + id,
  user: { id, displayName, username: `user${id}`, avatar: null, isOnline },
})
const NOBODY: FriendLists = { friends: [], incoming: [], outgoing: [] }
const friends = [link(1, 'Sara', true), link(2, 'Omid'), link(3, '')]

function shown(lists: Partial<FriendLists>, tab: FriendTab, typed = '', loadFailed = false): string[] {
  const names = { nicknames: { 2: 'Captain' } }
  return friendItems({ ...NOBODY, ...lists }, { tab, typed, names, loadFailed }).map((item) => {
    if (item.kind === 'heading') return `${item.title} ${item.count}`
    return item.kind === 'empty' ? item.text : item.name
  })
}

test.each<[string, string[], string[]]>([
  ['all friends', shown({ friends }, 'all'), ['friends.allFriends 3', 'Sara', 'Captain', 'user3']],
  ['those online', shown({ friends }, 'online'), ['status.online 1', 'Sara']],
  ['a nickname', shown({ friends }, 'all', ' CAPT '), ['friends.allFriends 1', 'Captain']],
  ['the name behind it', shown({ friends }, 'all', 'omid'), ['friends.allFriends 1', 'Captain']],
  ['no match', shown({ friends }, 'all', 'x'), ['friends.allFriends 0', 'friends.noMatch']],
  ['no match online', shown({ friends }, 'online', 'x'), ['status.online 0', 'friends.noOnline']],
  ['no friends', shown({}, 'all'), ['friends.allFriends 0', 'friends.noFriends']],
  ['a failed load', shown({}, 'all', '', true), ['friends.allFriends 0', 'friends.loadFailed']],
  ['no requests', shown({ friends }, 'pending'), ['friends.empty']],
  ['requests that did not load', shown({}, 'pending', '', true), ['friends.loadFailed']],
  ['one request', shown({ incoming: [link(4, 'Emma')] }, 'pending'), ['friends.incoming 1', 'Emma']],
])('the list shows %s', (_, items, expected) => expect(items).toEqual(expected))

test.each([
  [' @sara ', 'sara'],
  ['@@sara', '@sara'],
  [' @ ', ''],
])('%j asks for %j', (text, username) => expect(typedUsername(text)).toBe(username))

test.each([
  ['all', 3, 1, true, undefined],
  ['online', 0, 0, true, 'friends.loadFailed'],
  ['online', 0, 0, false, 'friends.noFriends'],
  ['all', 3, 0, true, 'friends.noMatch'],
  ['online', 3, 0, false, 'friends.noOnline'],
] as const)('%s: %i friends, %i shown', (filter, count, shown, failed, key) => {
  expect(friendsEmptyKey(filter, count, shown, failed)).toBe(key)
})
