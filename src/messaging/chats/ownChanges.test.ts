import { beforeEach, expect, it } from 'vitest'
import { aMessage } from '@/messaging/testRecords'
import { readOutboxText, writeOutboxText } from './outboxFile'
import { SILENCE_MS } from './ownChanges'
import { testChat } from './testChat'

beforeEach(() => localStorage.clear())

const ME = 1

async function online(service = [3, 4, 5].map((id) => aMessage({ id, senderId: ME }))) {
  const t = testChat()
  t.service.messages[1] = service
  await t.signIn()
  await t.connect()
  await t.chat().openConversation(1)
  return t
}

type App = Awaited<ReturnType<typeof online>>

const contents = (t: App) => t.list(1).map(({ content }) => content)
const told = (t: App) =>
  t.sent
    .filter(({ event }) => /edit|delete/.test(event))
    .map(({ payload }) => [payload.messageId, payload.content ?? null])

it('goes out again after a dead line, and after the app was closed, until the service tells of it', async () => {
  const before = await online()
  before.chat().editMessage(1, 4, 'better')
  before.chat().deleteMessage(1, 5)
  await before.event('message:edited', { conversationId: 1, messageId: 5, content: 'of before' })
  await before.disconnect()
  await before.connect()
  expect(contents(before)).toEqual(['text 3', 'better', ''])
  expect(told(before).slice(2).sort()).toEqual([
    [4, 'better'],
    [5, null],
  ])

  const after = await online(before.service.messages[1])
  expect(contents(after)).toEqual(['text 3', 'better', ''])
  expect(told(after).sort()).toEqual([
    [4, 'better'],
    [5, null],
  ])
  await after.event('message:edited', { conversationId: 1, messageId: 4, content: 'better' })
  await after.event('message:deleted', { conversationId: 1, messageId: 5 })
  expect(readOutboxText(ME)).toBeNull()
  await after.disconnect()
  await after.connect()
  expect(told(after)).toHaveLength(2)
})

it.each([
  { stands: 'as it was', more: {}, sentAgain: true, shown: 'third' },
  {
    stands: 'with an edit before the last one',
    more: { content: 'second' },
    sentAgain: true,
    shown: 'third',
  },
  { stands: 'as it was asked for', more: { content: 'third' }, sentAgain: false, shown: 'third' },
  { stands: 'edited on another device', more: { content: 'newest' }, sentAgain: false, shown: 'newest' },
  {
    stands: 'deleted on another device',
    more: { content: '', isDeleted: true },
    sentAgain: false,
    shown: '',
  },
])('an edit that finds its message $stands', async ({ more, sentAgain, shown }) => {
  const before = await online([aMessage({ id: 5, senderId: ME })])
  for (const text of ['second', 'third']) before.chat().editMessage(1, 5, text)

  const after = testChat()
  after.service.messages[1] = [aMessage({ id: 5, senderId: ME, ...more })]
  await after.signIn()
  await after.connect()
  expect(told(after)).toEqual(sentAgain ? [[5, 'third']] : [])
  expect(readOutboxText(ME) !== null).toBe(sentAgain)
  await after.chat().openConversation(1)
  expect(contents(after)).toEqual([shown])
})

it('takes back what a living line says nothing about', async () => {
  const t = await online()
  t.chat().deleteMessage(1, 5)
  expect(contents(t)).toEqual(['text 3', 'text 4', ''])
  await t.clock.pass(SILENCE_MS)
  expect(contents(t)).toEqual(['text 3', 'text 4', 'text 5'])
  expect(readOutboxText(ME)).toBeNull()
})

it('keeps what happens to the message while the service is asked how it stands', async () => {
  const t = await online()
  t.chat().editMessage(1, 4, 'refused')
  const release = t.holdAnswers()
  await t.clock.pass(SILENCE_MS)
  const reaction = { emoji: '👍', user_id: 2 }
  await t.event('message:reactions', { conversationId: 1, messageId: 4, reactions: [reaction] })
  await release()
  expect(t.list(1)[1]).toMatchObject({ content: 'text 4', reactions: [{ emoji: '👍', userId: 2 }] })
})

it('does not take silence before a reconnect for a refusal', async () => {
  const t = await online()
  t.chat().deleteMessage(1, 5)
  await t.clock.pass(SILENCE_MS - 1000)
  await t.disconnect()
  await t.connect()
  await t.clock.pass(2000)
  expect(contents(t)).toEqual(['text 3', 'text 4', ''])
})

it('lies beside the messages in the file of an earlier version, and pushes none of them out', async () => {
  const names = { clientId: 'c1', tempId: 'm-1', conversationId: 1 }
  const payload = { ...names, content: 'waits', type: 'text' }
  writeOutboxText(ME, JSON.stringify([{ ...names, payload, at: Date.UTC(2025, 0, 1, 11) }]))
  const t = await online()
  for (let id = 100; id < 400; id++) t.chat().deleteMessage(1, id)
  const later = await online()
  for (const app of [t, later]) expect(app.sends().map((send) => send.payload)).toEqual([payload])
})
