import { expect, test } from 'vitest'
import type { Conversation } from '@/messaging/messages/records'
import { friendsEmptyKey, privateChatWith } from './privateChatRules'

test('only the own chat with a person counts as theirs', () => {
  const chat = (id: number, more: Partial<Conversation>) =>
    ({ id, type: 'private', otherUser: { id: 5 }, ...more }) as Conversation
  const others = [chat(1, { type: 'group' }), chat(2, { isSaved: true }), chat(3, { isService: true })]
  expect(privateChatWith(others, 5)).toBeUndefined()
  expect(privateChatWith([...others, chat(4, {}), chat(6, {})], 5)).toBe(4)
})

test.each([
  ['all', 3, 1, true, undefined],
  ['online', 0, 0, true, 'friends.loadFailed'],
  ['online', 0, 0, false, 'friends.noFriends'],
  ['all', 3, 0, true, 'friends.noMatch'],
  ['online', 3, 0, false, 'friends.noOnline'],
] as const)('%s: %i friends, %i shown', (filter, count, shown, failed, key) => {
  expect(friendsEmptyKey(filter, count, shown, failed)).toBe(key)
})
