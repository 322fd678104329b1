import { expect, test } from 'vitest'
import type { Conversation } from '@/messaging/messages/records'
import { privateChatWith } from './privateChatRules'

test('only the own chat with a person counts as theirs', () => {
  const chat = (id: number, more: Partial<Conversation>) =>
    ({ id, type: 'private', otherUser: { id: 5 }, ...more }) as Conversation
  const others = [chat(1, { type: 'group' }), chat(2, { isSaved: true }), chat(3, { isService: true })]
  expect(privateChatWith(others, 5)).toBeUndefined()
  expect(privateChatWith([...others, chat(4, {}), chat(6, {})], 5)).toBe(4)
})
