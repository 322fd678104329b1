import { expect, test } from 'vitest'
import type { Person } from '@/core/protocol'
import { filterFriends, nobodyKey } from './pickRules'

const friend = (id: number, displayName: string, username: string): Person => ({
  id,
  displayName,
  username,
  avatar: null,
  isOnline: false,
})
const friends = [friend(1, 'Sara', 'sara_m'), friend(2, 'امید', 'omid'), friend(3, '', '')]

test.each([
  ['', [], [1, 2, 3]],
  [' SARA ', [], [1]],
  ['omi', [], [2]],
  ['', [1, 3], [2]],
  ['sara', [1], []],
])('%j without %j finds %j', (typed, exclude, ids) => {
  expect(filterFriends(friends, typed, exclude).map(({ id }) => id)).toEqual(ids)
})

test.each([
  [friends, [1, 2, 3], true, 'friends.loadFailed'],
  [[], [], false, 'group.noFriendsYet'],
  [friends, [1, 2, 3], false, 'group.allFriendsIn'],
  [friends, [1], false, 'group.noResults'],
])('case %#: an empty list says why', (all, exclude, failed, key) => {
  expect(nobodyKey(all, exclude, failed)).toBe(key)
})
