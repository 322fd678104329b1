import { expect, test } from 'vitest'
import { aConversation } from '@/messaging/testRecords'
import { canClearForEveryone, chatMuteLabels, clearBodyKey, goneKind, otherPerson } from './chatMenuRules'

const person = aConversation({ id: 1 })
const system = aConversation({ id: 1, otherUser: { ...person.otherUser!, isSystem: true } })
const group = aConversation({ id: 1, type: 'group', otherUser: null })

test.each([
  ['a person', person, 'delete', true, 'chats.clearBodyPrivateAll'],
  ['a deleted person', { ...person, otherUser: null }, 'delete', false, 'chats.clearBodyPrivateAll'],
  ['a system account', system, null, false, 'chats.clearBodySelf'],
  ['the service', { ...person, isService: true }, null, false, 'chats.clearBodySelf'],
  ['oneself', { ...person, isSaved: true }, null, false, 'chats.clearBodySelf'],
  ['a group', group, 'leave', false, 'chats.clearBodyGroupAll'],
  ['an own group', { ...group, isOwner: true }, 'deleteGroup', true, 'chats.clearBodyGroupAll'],
] as const)('the chat with %s', (_, row, gone, clearsForAll, body) => {
  expect([goneKind(row), canClearForEveryone(row), clearBodyKey(row, true)]).toEqual([
    gone,
    clearsForAll,
    body,
  ])
})

test('only a person can be blocked', () => {
  expect([person, system, group].map((row) => otherPerson(row)?.id)).toEqual([2, undefined, undefined])
})

test('a blank name is not put into the label', () => {
  expect(chatMuteLabels({ ...person, name: ' ' })?.mute).not.toContain('\u2068')
  expect(chatMuteLabels({ ...person, name: ' Sara ' })?.mute).toContain('\u2068Sara\u2069')
  expect(chatMuteLabels({ ...person, isSaved: true })).toBeNull()
})
