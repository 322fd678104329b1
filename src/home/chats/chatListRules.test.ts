import { expect, test } from 'vitest'
import { useLangStore } from '@/i18n/language'
import type { Conversation } from '@/messaging/messages/records'
import { aConversation } from '@/messaging/testRecords'
import { cleanQuery, isUnstartedChat, shownChats } from './chatListRules'

const untouched = { lastMessageTime: null, lastMessageId: null }

test.each<[string, Partial<Conversation>, boolean]>([
  ['nobody has written', {}, true],
  ['there was a message', { lastMessageTime: '2025-01-01 10:00:00' }, false],
  ['the history was cleared', { clearedId: 7 }, false],
  ['it was never cleared', { clearedId: 0 }, true],
  ['it is pinned', { isPinned: true }, false],
  ['it is marked by hand', { manualUnread: true }, false],
  ['something is unread', { unreadCount: 1 }, false],
  ['it is a group', { type: 'group' }, false],
  ['it holds own notes', { isSaved: true }, false],
  [
    'the first message waits to be sent',
    { unsent: { lastMessage: 'Hi', lastMessageType: 'text', lastMessageTime: '2025-01-01 10:00:00' } },
    false,
  ],
])('a chat where %s', (_, more, hidden) => {
  expect(isUnstartedChat(aConversation({ id: 1, ...untouched, ...more }))).toBe(hidden)
})

const person = (id: number, username: string) => ({
  ...aConversation({ id }).otherUser!,
  id,
  username,
})
const rows = [
  aConversation({ id: 1, name: 'Sara Ahmadi', otherUser: person(11, 'sara_a') }),
  aConversation({
    id: 2,
    name: 'Book club',
    type: 'group',
    otherUser: null,
    unreadCount: 4,
    mutedUntil: 'forever',
  }),
  aConversation({ id: 3, name: '\u0631\u0636\u0627', otherUser: person(13, 'reza'), manualUnread: true }),
  aConversation({ id: 4, name: 'Sara who never wrote', ...untouched }),
  aConversation({ id: 5, name: 'Omid', isSaved: true, otherUser: null }),
]
const names = { nicknames: { 13: 'Neighbour' }, saved: { 11: 'Dentist' } }
const found = (typed: string, folder: 'all' | 'private' | 'group' | 'unread' = 'all') =>
  shownChats(rows, { folder, query: cleanQuery(typed), names }).map(({ id }) => id)

test('each folder keeps its chats, in order', () => {
  expect([found('', 'all'), found('', 'private'), found('', 'group'), found('', 'unread')]).toEqual([
    [1, 2, 3, 5],
    [1, 3, 5],
    [2],
    [2, 3],
  ])
})

test.each([
  [' SARA ', [1]],
  ['rez', [3]],
  ['neigh', [3]],
  ['dentist', [1]],
  ['\u0631\u0636', [3]],
  ['nobody', []],
  ['omid', []],
])('searching for %j', (typed, ids) => {
  expect(found(typed)).toEqual(ids)
})

test.each([
  ['fa', 'ذخیره'],
  ['en', 'saved'],
] as const)('own notes are found by their title: %s', (lang, typed) => {
  useLangStore.setState({ lang })
  expect(found(typed)).toEqual([5])
})
