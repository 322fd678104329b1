import { beforeEach, describe, expect, it } from 'vitest'
import { ApiError } from '@/core/service/apiError'
import { t as translate } from '@/i18n/text'
import { aConversation, aMessage, aUser } from '@/messaging/testRecords'
import { useToast } from '@/ui/toast/toast'
import { outage, settle, testChat } from './testChat'

beforeEach(() => localStorage.clear())

const history = (from: number, to: number, more = {}) =>
  Array.from({ length: to - from + 1 }, (_, i) => aMessage({ id: from + i, ...more }))

async function opened(messages = history(1, 60)) {
  const t = testChat()
  t.service.messages[1] = messages
  await t.signIn()
  await t.connect()
  await t.chat().openConversation(1)
  t.requests.length = 0
  return t
}

const ids = (t: ReturnType<typeof testChat>) => t.list(1).map(({ id }) => id)
const span = (t: ReturnType<typeof testChat>) => [ids(t)[0], ids(t).at(-1), ids(t).length]

describe('catching up after a lost connection', () => {
  it.each([
    { missed: 3, span: [11, 63, 53], hasOlder: true },
    { missed: 230, span: [11, 290, 280], hasOlder: true },
    { missed: 450, span: [461, 510, 50], hasOlder: true },
  ])('of $missed messages leaves no hole', async ({ missed, span: expected, hasOlder }) => {
    const t = await opened()
    const [first] = t.list(1)
    await t.disconnect()
    t.service.messages[1]!.push(...history(61, 60 + missed))
    await t.connect()
    expect(span(t)).toEqual(expected)
    expect(t.chat().hasOlder[1]).toBe(hasOlder)
    expect(t.requests.filter((request) => request.startsWith('page')).length).toBeLessThanOrEqual(5)
    if (missed < 400) expect(t.list(1)[0]).toBe(first)
  })

  it('also brings what was changed meanwhile', async () => {
    const t = await opened()
    await t.disconnect()
    t.service.messages[1]![58] = aMessage({ id: 59, isDeleted: true, content: '' })
    await t.connect()
    expect(t.list(1).find(({ id }) => id === 59)).toMatchObject({ isDeleted: true })
  })

  it('misses nothing that came while a page was on its way', async () => {
    const t = testChat()
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    const release = t.holdAnswers()
    const opening = t.chat().openConversation(1)
    // Asked for before the connection, so that neither the page nor an event tells of the fourth.
    await settle()
    t.service.messages[1].push(aMessage({ id: 4 }))
    await t.connect()
    await release()
    await opening
    await settle()
    expect(ids(t)).toEqual([1, 2, 3, 4])
  })

  it('of a whole page in a chat that was empty leaves the older ones to be loaded', async () => {
    const t = await opened([])
    await t.disconnect()
    t.service.messages[1] = history(1, 60)
    const release = t.holdAnswers()
    await t.connect()
    await t.event('message:new', aMessage({ id: 61 }))
    await release()
    expect([span(t), t.chat().hasOlder[1]]).toEqual([[11, 61, 51], true])
  })

  it('that is cut off itself leaves no hole either', async () => {
    const t = await opened()
    await t.disconnect()
    const release = t.holdAnswers()
    await t.connect()
    await t.disconnect()
    t.service.messages[1]!.push(...history(61, 200))
    await release()
    await t.connect()
    expect(span(t)).toEqual([151, 200, 50])
    expect(t.chat().hasOlder[1]).toBe(true)
  })

  it('finds the hole in a list that only events have made', async () => {
    const t = testChat()
    t.service.messages[1] = history(1, 200)
    await t.signIn()
    await t.connect()
    await t.event('message:new', aMessage({ id: 100 }))
    await t.disconnect()
    await t.connect()
    await t.event('message:new', aMessage({ id: 200 }))
    await t.chat().openConversation(1)
    expect(span(t)).toEqual([151, 200, 50])
  })

  it.each([
    ['opening', (t: ReturnType<typeof testChat>) => t.chat().openConversation(1), 59],
    ['going back', (t: ReturnType<typeof testChat>) => t.chat().loadOlder(1), 9],
  ])('%s keeps what happens while the page is on its way', async (how, load, id) => {
    const t = how === 'opening' ? testChat() : await opened()
    t.service.messages[1] = history(1, 60)
    if (how === 'opening') {
      await t.signIn()
      await t.connect()
    }
    const release = t.holdAnswers()
    const loading = load(t)
    await settle()
    await t.event('message:edited', { conversationId: 1, messageId: id, content: 'better' })
    await t.event('message:deleted', { conversationId: 1, messageId: id + 1 })
    await t.event('message:seen', { conversationId: 1, messageId: 60, userId: 2 })
    await release()
    await loading
    const [edited, deleted] = t.list(1).filter((message) => message.id === id || message.id === id + 1)
    expect(edited).toMatchObject({ content: 'better', isEdited: true })
    expect(deleted).toMatchObject({ content: '', isDeleted: true })
  })

  it('is tried again when the service fails though the connection stands', async () => {
    const t = await opened()
    await t.disconnect()
    t.service.messages[1]!.push(aMessage({ id: 61 }))
    t.service.failures.push(outage(), outage())
    await t.connect()
    expect(ids(t).at(-1)).toBe(60)
    await t.clock.pass(5000)
    expect(ids(t).at(-1)).toBe(61)
  })

  it('leaves closed conversations alone until they are opened', async () => {
    const t = await opened()
    t.chat().closeConversation(1)
    await t.disconnect()
    t.service.messages[1]!.push(aMessage({ id: 61 }))
    await t.connect()
    expect(t.requests).toEqual(['list'])
    await t.chat().openConversation(1)
    expect(ids(t).at(-1)).toBe(61)
  })
})

describe('the history', () => {
  it('is loaded once for two screens', async () => {
    const t = testChat()
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    await Promise.all([t.chat().openConversation(1), t.chat().openConversation(1)])
    await t.chat().openConversation(1)
    expect(t.requests.filter((request) => request.startsWith('page'))).toEqual(['page 1 peek'])
  })

  it('is asked for ahead of its screen, and read only with it', async () => {
    const t = testChat()
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    await t.connect()
    const told = () => t.sent.filter(({ event }) => event === 'message:seen').map(({ payload }) => payload)
    t.chat().loadAhead(1)
    await settle()
    expect([ids(t), told()]).toEqual([[1, 2, 3], []])
    t.chat().focusConversation(1)
    await t.chat().openConversation(1)
    expect(told()).toEqual([{ conversationId: 1, messageId: 3 }])
    expect(t.requests.filter((request) => request.startsWith('page'))).toEqual(['page 1 peek'])
  })

  it('goes back page by page to its beginning', async () => {
    const t = await opened(history(1, 120))
    await Promise.all([t.chat().loadOlder(1), t.chat().loadOlder(1)])
    expect(span(t)).toEqual([21, 120, 100])
    await t.chat().loadOlder(1)
    expect([span(t), t.chat().hasOlder[1]]).toEqual([[1, 120, 120], false])
    await t.chat().loadOlder(1)
    expect(t.requests).toEqual(['page 1 before 71', 'page 1 before 21'])
  })

  it('takes no older page into a list that has jumped on meanwhile', async () => {
    const t = await opened(history(1, 120))
    const release = t.holdAnswers()
    const older = t.chat().loadOlder(1)
    await settle()
    t.service.holding = null
    await t.disconnect()
    t.service.messages[1]!.push(...history(121, 620))
    await t.connect()
    await release()
    await older
    expect(span(t)).toEqual([571, 620, 50])
    expect(t.chat()).toMatchObject({ hasOlder: { 1: true }, loadingOlder: { 1: false } })
  })

  it('is refused once, not again and again', async () => {
    const t = testChat()
    await t.signIn()
    await t.connect()
    t.service.failures.push(new ApiError('عضو نیستید', 403))
    await expect(t.chat().openConversation(1)).rejects.toThrow()
    t.requests.length = 0
    await t.clock.pass(20_000)
    expect(t.requests).toEqual([])
  })

  it('starts anew when a conversation is opened that was left', async () => {
    const t = await opened()
    t.chat().closeConversation(1)
    await t.chat().leaveGroup(1)
    expect([t.row(1), t.list(1).length]).toEqual([undefined, 0])
    t.service.messages[1] = history(70, 72)
    await t.chat().openConversation(1)
    expect(ids(t)).toEqual([70, 71, 72])
    expect(t.chat().gone).toEqual({})
  })
})

it('stays as it was muted last, whichever answer comes last', async () => {
  const t = await opened()
  const release = t.holdAnswers()
  const muting = t.chat().muteConversation(1, 60)
  t.service.holding = null
  await settle()
  await t.chat().muteConversation(1, 0)
  await release()
  await muting
  expect(t.row(1)?.mutedUntil).toBeNull()
})

describe('a chat that is no more after a lost connection', () => {
  it.each(['private', 'group'] as const)('is left: %s', async (type) => {
    const t = testChat({ rows: [aConversation({ id: 1, type })] })
    await t.signIn()
    await t.connect()
    await t.chat().openConversation(1)
    await t.disconnect()
    t.service.rows = []
    await t.connect()
    await settle()
    expect(t.chat().gone[1]?.reason).toBe('removed')
    expect(useToast.getState().message).toBe(
      translate(type === 'private' ? 'chat.dmUnavailable' : 'group.unavailable'),
    )
  })
})

describe('reading', () => {
  it('is reported once, and only when somebody looks', async () => {
    const t = await opened(history(1, 3))
    t.bringToFront(false)
    const release = t.chat().focusConversation(1)
    await t.event('message:new', aMessage({ id: 4 }))
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[], 1])

    t.bringToFront(true)
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[4], 0])
    t.chat().focusConversation(1)
    expect(t.seen()).toEqual([4])
    release()
    expect(t.chat().activeConversationId).toBe(1)
  })

  it('takes nothing away while the messages are not there', async () => {
    const t = testChat({ rows: [aConversation({ id: 1, unreadCount: 3, lastMessageId: 3 })] })
    t.service.messages[1] = history(1, 4)
    await t.signIn()
    await t.connect()
    const release = t.holdAnswers()
    const leave = t.chat().focusConversation(1)
    const opening = t.chat().openConversation(1)
    await settle()
    await t.event('message:new', aMessage({ id: 4 }))
    leave()
    await release()
    await opening
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[], 4])
    expect(t.requests.at(-1)).toBe('page 1 peek')
    t.chat().focusConversation(1)
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[4], 0])
  })

  it('waits for messages whose first request has failed', async () => {
    const t = testChat({ rows: [aConversation({ id: 1, unreadCount: 3, lastMessageId: 3 })] })
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    await t.connect()
    t.service.failures.push(outage())
    t.chat().focusConversation(1)
    await t
      .chat()
      .openConversation(1)
      .catch(() => {})
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[], 3])
    await t.clock.pass(5000)
    expect([t.seen(), t.row(1)?.unreadCount]).toEqual([[3], 0])
  })

  it('without a line is told after the next start, until the service knows', async () => {
    const rows = [aConversation({ id: 1, unreadCount: 1, lastMessageId: 3 })]
    const start = async () => {
      const t = testChat({ rows })
      t.service.messages[1] = history(1, 3)
      await t.signIn()
      return t
    }
    const closed = await start()
    closed.chat().focusConversation(1)
    await closed.chat().openConversation(1)
    expect([closed.seen(), closed.row(1)?.unreadCount]).toEqual([[], 0])
    await closed.clock.pass(1000)

    const next = await start()
    await next.connect()
    expect(next.seen()).toEqual([3])
    rows[0] = aConversation({ id: 1, lastMessageId: 3 })
    await next.disconnect()
    await next.connect()
    await next.disconnect()
    next.sent.length = 0
    await next.connect()
    expect(next.seen()).toEqual([])
  })

  it('takes a mark made by hand away, also where nobody else has written', async () => {
    const t = await opened(history(1, 3, { senderId: 1 }))
    t.chat().focusConversation(1)()
    t.service.rows = [aConversation({ id: 1, manualUnread: true })]
    await t.chat().fetchConversations()
    t.chat().focusConversation(1)
    expect([t.seen(), t.row(1)?.manualUnread]).toEqual([[3], false])
  })
})

describe('the conversation list', () => {
  const told = (id: number, unreadCount: number) =>
    aConversation({ id: 1, lastMessageId: id, lastMessage: `text ${id}`, unreadCount })

  it.each([
    { known: 'without it', row: told(8, 4), unread: 5 },
    { known: 'with it', row: told(9, 5), unread: 5 },
  ])('that was written $known counts a new message once', async ({ row, unread }) => {
    const t = testChat({ rows: [told(3, 0)] })
    await t.signIn()
    await t.connect()
    t.service.rows = [row]
    const release = t.holdAnswers()
    const fetching = t.chat().fetchConversations()
    await settle()
    await t.event('message:new', aMessage({ id: 9 }))
    await release()
    await fetching
    expect(t.row(1)).toMatchObject({ lastMessage: 'text 9', unreadCount: unread })
  })

  it('does not count a message again whose event comes late', async () => {
    const t = testChat({ rows: [told(9, 5)] })
    await t.signIn()
    await t.event('message:new', aMessage({ id: 9 }))
    expect(t.row(1)?.unreadCount).toBe(5)
  })

  it('does not bring back old rows when an earlier request answers later', async () => {
    const t = testChat({ rows: [told(3, 0)] })
    await t.signIn()
    const release = t.holdAnswers()
    const early = t.chat().fetchConversations()
    await settle()
    t.service.holding = null
    t.service.rows = [told(8, 2)]
    await t.chat().fetchConversations()
    await release()
    await early
    expect(t.row(1)?.unreadCount).toBe(2)
  })

  it('keeps the rows that have not changed', async () => {
    const t = testChat({ rows: [told(3, 0), aConversation({ id: 2 })] })
    await t.signIn()
    const before = t.chat().conversations
    await t.chat().fetchConversations()
    expect(t.chat().conversations).toBe(before)
    t.service.rows = [told(4, 1), aConversation({ id: 2 })]
    await t.chat().fetchConversations()
    expect(t.row(2)).toBe(before.find(({ id }) => id === 2))
  })

  it('costs two requests for a burst of unknown conversations, and loses none', async () => {
    const t = testChat()
    await t.signIn()
    t.requests.length = 0
    t.service.rows = [1, 2, 3, 4].map((id) => aConversation({ id, lastMessageId: 10 + id, unreadCount: 1 }))
    await Promise.all(
      [2, 3, 4].map((id) => t.event('message:new', aMessage({ id: 10 + id, conversationId: id }))),
    )
    await settle()
    expect(t.requests).toEqual(['list', 'list'])
    expect([2, 3, 4].map((id) => t.row(id)?.unreadCount)).toEqual([1, 1, 1])
  })

  it('is asked for once more when a conversation begins after the second request', async () => {
    const t = testChat()
    await t.signIn()
    const rowsUpTo = (last: number) =>
      [1, 2, 3, 4].slice(0, last).map((id) => aConversation({ id, lastMessageId: 10 + id, unreadCount: 1 }))
    const write = (id: number) => t.event('message:new', aMessage({ id: 10 + id, conversationId: id }))
    t.service.rows = rowsUpTo(3)
    const releaseFirst = t.holdAnswers()
    await write(2)
    await write(3)
    const releaseSecond = t.holdAnswers()
    await releaseFirst()
    t.service.rows = rowsUpTo(4)
    await write(4)
    await releaseSecond()
    expect([2, 3, 4].map((id) => t.list(id).length)).toEqual([1, 1, 1])
  })
})

describe('another session', () => {
  it('asks for nothing that a screen of the one before was waiting for', async () => {
    const t = testChat()
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    const release = t.holdAnswers()
    const opening = [
      t
        .chat()
        .openConversation(1)
        .catch(() => {}),
    ]
    await settle()
    opening.push(
      t
        .chat()
        .openConversation(1)
        .catch(() => {}),
    )
    await settle()
    t.service.holding = null
    await t.signIn(aUser({ id: 2 }))
    t.requests.length = 0
    await release()
    await Promise.all(opening)
    expect(t.requests).toEqual([])
  })

  it.each([
    ['a history', (t: ReturnType<typeof testChat>) => t.chat().openConversation(1)],
    ['a list', (t: ReturnType<typeof testChat>) => t.chat().fetchConversations()],
    ['a mute', (t: ReturnType<typeof testChat>) => t.chat().muteConversation(1, 60)],
    ['a clear', (t: ReturnType<typeof testChat>) => t.chat().clearHistory(1)],
    ['a departure', (t: ReturnType<typeof testChat>) => t.chat().leaveGroup(1)],
  ])('is not touched by %s of the one before', async (_, ask) => {
    const t = testChat({ rows: [aConversation({ id: 1, name: 'first' })] })
    t.service.messages[1] = history(1, 3)
    await t.signIn()
    const release = t.holdAnswers()
    const asked = ask(t).catch(() => {})
    await settle()
    t.service.holding = null
    t.service.rows = [aConversation({ id: 1, name: 'second' })]
    await t.signIn(aUser({ id: 2 }))
    const before = t.chat()
    await release()
    await asked
    expect(t.chat()).toBe(before)
    expect(t.row(1)).toMatchObject({ name: 'second', mutedUntil: null })
  })

  it('of the same user loads what the one before was loading', async () => {
    const t = await opened(history(1, 120))
    const release = t.holdAnswers()
    const loads = Promise.allSettled([t.chat().loadOlder(1), t.chat().openConversation(2)])
    await settle()
    t.service.holding = null
    t.service.messages[2] = [aMessage({ id: 200, conversationId: 2 })]
    await t.signIn()
    await release()
    await loads
    expect(t.list(2)).toHaveLength(1)
    expect(t.list(1)).toHaveLength(50)
    await t.chat().loadOlder(1)
    expect(t.list(1)).toHaveLength(100)
  })
})
