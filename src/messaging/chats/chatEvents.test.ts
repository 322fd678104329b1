import { beforeEach, describe, expect, it } from 'vitest'
import { aConversation, aMessage } from '@/messaging/testRecords'
import { useToast } from '@/ui/toast/toast'
import { testChat } from './testChat'

beforeEach(() => localStorage.clear())

const ME = 1
const rows = [
  aConversation({ id: 1, lastMessageId: 5, lastSenderId: 2 }),
  aConversation({ id: 2, lastMessageTime: '2025-01-01 11:00:00' }),
]

async function online() {
  const t = testChat({ rows })
  t.service.messages[1] = [3, 4, 5].map((id) => aMessage({ id }))
  await t.signIn()
  await t.connect()
  await t.chat().openConversation(1)
  return t
}

const newer = { createdAt: '2025-01-01 12:00:00' }
const mention = { mentions: [{ o: 0, l: 3, n: 'me', u: ME }] }

describe('a new message', () => {
  it.each([
    { of: 'another', message: {}, focused: false, unread: 1, mentions: 0, seen: [] },
    {
      of: 'another, who names me',
      message: { meta: mention },
      focused: false,
      unread: 1,
      mentions: 1,
      seen: [],
    },
    {
      of: 'another, being read',
      message: { meta: mention },
      focused: true,
      unread: 0,
      mentions: 0,
      seen: [9],
    },
    {
      of: 'the service',
      message: { type: 'system' as const },
      focused: false,
      unread: 1,
      mentions: 0,
      seen: [],
    },
    { of: 'my other device', message: { senderId: ME }, focused: false, unread: 0, mentions: 0, seen: [] },
  ])('of $of counts once', async ({ message, focused, unread, mentions, seen }) => {
    const t = await online()
    if (focused) t.chat().focusConversation(1)
    t.sent.length = 0
    const [, untouched] = [t.row(1), t.row(2)]
    for (let times = 0; times < 2; times++) {
      await t.event('message:new', aMessage({ id: 9, content: '@me hi', ...newer, ...message }))
    }
    expect(t.row(1)).toMatchObject({ unreadCount: unread, mentionCount: mentions, lastMessage: '@me hi' })
    expect(t.chat().conversations.map(({ id }) => id)).toEqual([1, 2])
    expect(t.row(2)).toBe(untouched)
    expect(t.seen()).toEqual(seen)
  })

  it('that is older than the newest does not take the preview', async () => {
    const t = await online()
    await t.event('message:new', aMessage({ id: 9, content: 'newest', ...newer }))
    await t.event('message:new', aMessage({ id: 8, content: 'late' }))
    expect(t.row(1)).toMatchObject({ lastMessage: 'newest' })
    expect(t.list(1).map(({ id }) => id)).toEqual([3, 4, 5, 8, 9])
  })

  it('wakes observers once and leaves all other messages as they were', async () => {
    const t = await online()
    await t.event('typing:start', { conversationId: 1, userId: 2, username: 'sara', displayName: 'Sara' })
    const before = t.list(1)
    let updates = 0
    t.store.subscribe(() => (updates += 1))
    await t.event('message:new', aMessage({ id: 9, ...newer }))
    expect(updates).toBe(1)
    expect(t.chat().typing[1]).toEqual({})
    expect(
      t
        .list(1)
        .slice(0, 3)
        .every((message, i) => message === before[i]),
    ).toBe(true)
  })

  it('without half of its fields still shows', async () => {
    const t = await online()
    await t.event('message:new', { id: 9, conversationId: 1, senderId: 2, content: 'bare' } as never)
    expect(t.list(1).at(-1)).toMatchObject({ id: 9, type: 'text', meta: null, reactions: [] })
    await t.event('message:new', null as never)
  })
})

describe('a deletion', () => {
  it('moves the preview to what is left, and empties quotes', async () => {
    const t = await online()
    const replyPreview = {
      id: 5,
      senderName: 'Sara',
      type: 'text',
      content: 'text 5',
      isDeleted: false,
    } as const
    await t.event('message:new', aMessage({ id: 9, replyTo: 5, replyPreview, ...newer }))
    await t.event('message:deleted', { conversationId: 1, messageId: 5 })
    expect(t.list(1).at(-1)?.replyPreview).toMatchObject({ isDeleted: true, content: '' })
    await t.event('message:deleted', { conversationId: 1, messageId: 9 })
    expect(t.row(1)).toMatchObject({ lastMessage: 'text 4', lastMessageId: 4 })
    await t.event('message:deleted', { conversationId: 1, messageId: 4 })
    expect(t.row(1)).toMatchObject({ lastMessage: 'text 3', lastMessageId: 3 })
    expect(t.list(1).map(({ content }) => content)).toEqual(['text 3', '', '', ''])
    await t.event('message:edited', { conversationId: 1, messageId: 4, content: 'late' })
    expect([t.list(1)[1]?.content, t.row(1)?.lastMessage]).toEqual(['', 'text 3'])
  })

  it('in a conversation that is not held asks for the list, once for many', async () => {
    const t = await online()
    t.requests.length = 0
    for (const messageId of [7, 8]) await t.event('message:deleted', { conversationId: 2, messageId })
    expect(t.requests).toEqual([])
    await t.clock.pass(400)
    expect(t.requests).toEqual(['list'])
  })
})

it.each([
  {
    what: 'an edit',
    happen: (t: Awaited<ReturnType<typeof online>>) =>
      t.event('message:edited', { conversationId: 1, messageId: 5, content: 'other words' }),
    left: 'other words',
  },
  {
    what: 'a deletion',
    happen: (t: Awaited<ReturnType<typeof online>>) =>
      t.event('message:deleted', { conversationId: 1, messageId: 5 }),
    left: 'text 4',
  },
])('leaves the preview to the message that is being sent: $what', async ({ happen, left }) => {
  const t = await online()
  t.chat().sendText(1, 'on its way')
  await happen(t)
  expect(t.row(1)?.lastMessage).toBe('on its way')
  t.chat().discardMessage(1, t.list(1).at(-1)!.tempId!)
  expect(t.row(1)?.lastMessage).toBe(left)
})

it('asks whether an edited message still mentions the user', async () => {
  const t = await online()
  await t.event('message:new', aMessage({ id: 9, content: '@me', meta: mention, ...newer }))
  expect(t.row(1)?.mentionCount).toBe(1)
  t.service.rows = [{ ...t.row(1)!, mentionCount: 0 }]
  await t.event('message:edited', { conversationId: 1, messageId: 9, content: 'nobody' })
  await t.clock.pass(400)
  expect(t.row(1)).toMatchObject({ unreadCount: 1, mentionCount: 0 })
})

it('keeps a mute that changes while the list is on its way', async () => {
  const t = await online()
  const release = t.holdAnswers()
  const fetching = t.chat().fetchConversations()
  await t.event('mute:changed', { kind: 'conv', id: 1, mutedUntil: 'forever' })
  await release()
  await fetching
  expect(t.row(1)?.mutedUntil).toBe('forever')
  const before = t.chat()
  await t.event('mute:changed', { kind: 'conv', id: 1, mutedUntil: 'forever' })
  await t.event('mute:changed', { kind: 'server', id: 1, mutedUntil: null })
  expect(t.chat()).toBe(before)
})

describe('an edit', () => {
  it('shows at once, and goes back when the service refuses it', async () => {
    const t = await online()
    expect(t.chat().editMessage(1, 5, ' better ')).toBe(true)
    expect(t.list(1).at(-1)).toMatchObject({ content: 'better', isEdited: true })
    await t.event('message:edited', { conversationId: 1, messageId: 5, content: 'text 5' })
    expect(t.list(1).at(-1)).toMatchObject({ content: 'text 5', isEdited: false })

    t.chat().editMessage(1, 5, 'better')
    await t.event('message:edited', { conversationId: 1, messageId: 5, content: 'better' })
    expect(t.list(1).at(-1)).toMatchObject({ content: 'better', isEdited: true })
    expect(t.row(1)?.lastMessage).toBe('better')
  })

  it('needs a connection, a text and a message that the service has', async () => {
    const t = await online()
    expect([t.chat().editMessage(1, 5, ' '), t.chat().editMessage(1, -1, 'x')]).toEqual([false, false])
    await t.disconnect()
    expect(t.chat().editMessage(1, 5, 'x')).toBe(false)
    t.chat().deleteMessage(1, 5)
    expect(t.list(1).at(-1)?.content).toBe('text 5')
  })
})

it('hides what was cleared, whoever speaks of it', async () => {
  const t = await online()
  await t.event('chat:cleared', { conversationId: 1, clearedId: 5 })
  expect([t.list(1), t.row(1)?.lastMessage, t.chat().hasOlder[1]]).toEqual([[], null, false])
  await t.event('message:new', aMessage({ id: 5 }))
  await t.event('message:edited', { conversationId: 1, messageId: 5, content: 'again' })
  expect(t.list(1)).toEqual([])

  const before = t.chat()
  await t.event('chat:cleared', { conversationId: 1, clearedId: 4 })
  expect(t.chat()).toBe(before)
})

it('marks own messages as seen by others, and rows as read by oneself', async () => {
  const t = await online()
  for (const id of [6, 7, 8]) await t.event('message:new', aMessage({ id, senderId: ME }))
  await t.event('message:new', aMessage({ id: 9 }))
  await t.event('message:seen', { conversationId: 1, messageId: 7, userId: 2 })
  expect(t.list(1).map(({ isSeen }) => isSeen)).toEqual([false, false, false, true, true, false, false])
  await t.event('message:seen', { conversationId: 1, messageId: 8, userId: ME })
  expect(t.row(1)?.unreadCount).toBe(1)
  await t.event('message:seen', { conversationId: 1, messageId: 9, userId: ME })
  expect(t.row(1)?.unreadCount).toBe(0)
})

it('forgets a typist after six silent seconds', async () => {
  const t = await online()
  const typing = { conversationId: 1, userId: 2, username: 'sara', displayName: 'Sara' }
  await t.event('typing:start', typing)
  await t.clock.pass(4000)
  await t.event('typing:start', typing)
  await t.event('typing:start', { ...typing, userId: ME })
  await t.clock.pass(4000)
  expect(t.chat().typing[1]).toEqual({ 2: 'Sara' })
  await t.clock.pass(2000)
  expect(t.chat().typing[1]).toEqual({})
})

it('learns when somebody was last seen, and keeps it over a stale list', async () => {
  const t = await online()
  await t.event('user:status', { userId: 2, isOnline: true, status: 'online', lastSeen: null })
  expect(t.row(1)?.otherUser?.isOnline).toBe(true)
  await t.event('user:status', { userId: 2, isOnline: false, status: 'offline', lastSeen: null })
  const seenAt = new Date(t.clock.now()).toISOString()
  await t.chat().fetchConversations()
  expect(t.row(1)?.otherUser).toMatchObject({ isOnline: false, lastSeen: seenAt })
})

it.each([
  { reason: 'banned', shown: '⛔', gone: 'banned' },
  { reason: 'kicked', shown: null, gone: 'removed' },
])('drops a group that the user lost: $reason', async ({ reason, shown, gone }) => {
  useToast.setState({ message: null, icon: null })
  const t = await online()
  t.chat().focusConversation(1)
  t.chat().sendText(1, 'too late')
  await t.event('group:youWereRemoved', { conversationId: 1, reason: reason as 'removed' })
  expect([t.row(1), t.list(1), t.chat().activeConversationId]).toEqual([undefined, [], null])
  expect(t.chat().gone[1]?.reason).toBe(gone)
  expect(useToast.getState()).toMatchObject({ message: expect.any(String), icon: shown })
  await t.disconnect()
  t.sent.length = 0
  await t.connect()
  expect(t.sends()).toEqual([])
})

it('takes one tap on a reaction at a time: the service turns it over with each', async () => {
  const t = await online()
  const taps = () => t.sent.filter(({ event }) => event === 'message:react').length
  const tap = () => t.chat().reactToMessage(1, 5, '👍')
  tap()
  tap()
  expect(taps()).toBe(1)
  const answer = (isGiven: boolean) =>
    t.event('message:reactions', {
      conversationId: 1,
      messageId: 5,
      reactions: isGiven ? [{ emoji: '👍', user_id: ME }] : [],
    })
  await answer(true)
  tap()
  expect(taps()).toBe(2)
  await t.clock.pass(15_000)
  tap()
  expect(taps()).toBe(3)
  await answer(false)
  tap()
  await answer(true)
  // Taken back on another device.
  await answer(false)
  tap()
  expect(taps()).toBe(5)
})
