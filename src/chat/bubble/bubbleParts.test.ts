import { expect, test } from 'vitest'
import { senderProfileId } from '@/chat/screen/senderProfileId'
import { replySnippet } from '@/chat/texts/replySnippet'
import { useLangStore } from '@/i18n/language'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { chatSized } from './chatSized'
import { reactionTally } from './reactionTally'

useLangStore.setState({ lang: 'en' })

test.each([
  [80, 10.8, 17.28, 8, 8.8],
  [90, 12.15, 19.44, 9, 9.9],
  [115, 15.53, 24.84, 11.5, 12.65],
  [130, 17.55, 28.08, 13, 14.3],
])('texts at %i %%', (scale, text, line, small, quote) => {
  expect(chatSized(scale)).toMatchObject({
    text: { fontSize: text, lineHeight: line },
    small: { fontSize: small },
    quote: { fontSize: quote },
  })
})

test.each<[string, Partial<Message>]>([
  ['This message was deleted', { isDeleted: true, type: 'image' }],
  ['🖼 Photo', { type: 'image', content: 'x' }],
  ['🎵 my song', { type: 'file', fileName: 'my_song.mp3' }],
  ['📎 plan.pdf', { type: 'file', fileName: 'plan.pdf' }],
  [
    '🎵 Yalda',
    { content: '', meta: { bot: { kind: 'played', track: { title: 'Yalda' } } } as Message['meta'] },
  ],
  ['🎵 Queue', { content: '', meta: { bot: { kind: 'queue' } } }],
  ['Well :wave: done', { content: 'Well <a:wave:12> done' }],
])('%s', (snippet, more) => {
  expect(replySnippet(aMessage({ id: 1, ...more }))).toBe(snippet)
})

test('reactions are counted by emoji in the order of their coming', () => {
  const reactions = [
    { emoji: '🔥', userId: 2 },
    { emoji: '', userId: 2 },
    { emoji: '❤️', userId: 1 },
    { emoji: '🔥', userId: 3 },
  ]
  expect(reactionTally({ reactions }, 1)).toEqual([
    { emoji: '🔥', n: 2, mine: false },
    { emoji: '❤️', n: 1, mine: true },
  ])
  const reactionCounts = [{ e: '👍', n: 4, me: true }]
  expect(reactionTally({ reactions, reactionCounts }, 1)).toEqual([{ emoji: '👍', n: 4, mine: true }])
})

test.each<[number | null, Partial<Message>]>([
  [2, {}],
  [null, { senderId: 1 }],
  [null, { type: 'system' }],
  [null, { meta: { webhook: { id: 4 } } }],
  [null, { senderIsBot: true }],
  [null, { senderId: 0 }],
  [null, { senderId: 2.5 }],
])('the profile %s opens from %o', (id, more) => {
  expect(senderProfileId(aMessage({ id: 9, ...more }), 1)).toBe(id)
})

test('nobody stands behind the notices of the service', () => {
  expect(senderProfileId(aMessage({ id: 9 }), 1, { service: true })).toBeNull()
})
