import { afterEach, beforeEach, describe, expect, it, vi, type MockInstance } from 'vitest'
import type { SendChannelMessage } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, networkError } from '@/core/service/apiError'
import { readOutboxText } from '@/messaging/chats/outboxFile'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { connect, disconnect, later, signIn, signOut, socket, tell } from '@/messaging/testService'
import { attention } from '@/platform/device/foreground'
import { useToast } from '@/ui/toast/toast'
import { useChannels } from './channelsStore'
import './pins'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const message = (id: number, more: Partial<Message> = {}): Message =>
  aMessage({ id, conversationId: undefined, channelId: 10, reactions: undefined, ...more })
const wire = (id: number, more: Partial<Message> = {}) => message(id, more) as never

const store = () => useChannels.getState()
const list = () => store().messages[10] ?? []
const ids = () => list().map(({ id }) => id)
const settle = () => vi.advanceTimersByTimeAsync(0)
const toasted = () => useToast.getState().message
const sends = () => socket.told('channel:message') as SendChannelMessage[]
const answer = (place: number, ...value: unknown[]) =>
  socket.sent.filter(({ event }) => event === 'channel:message')[place]?.ack?.(...value)

let page: MockInstance<typeof api.channelMessages>
/** The service holds every message up to this one. */
const hold = (newest: number) =>
  page.mockImplementation(async (_channel, before = newest + 1) =>
    Array.from({ length: Math.min(50, before - 1) }, (_, i) => message(before - 1 - i)).reverse(),
  )

beforeEach(() => {
  vi.useFakeTimers()
  page = vi.spyOn(api, 'channelMessages').mockResolvedValue([])
  useToast.getState().hide()
  signIn()
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

describe('a page', () => {
  it('takes in what happens while it is on the way', async () => {
    const latest = later<Message[]>()
    page.mockReturnValue(latest.answer)
    connect()
    store().openChannel(10)
    for (const id of [4, 5, 6]) tell('channel:message:new', wire(id))
    for (const messageId of [2, 5])
      tell('channel:message:edited', { channelId: 10, messageId, content: 'new' })
    for (const messageId of [1, 6]) tell('channel:message:deleted', { channelId: 10, messageId })
    tell('channel:reaction', { channelId: 10, messageId: 3, e: '👍', n: 2, userId: 3, on: true })
    for (const messageId of [2, 4]) tell('channel:pin', { channelId: 10, messageId, pinned: true })
    latest.resolve([message(1), message(2), message(3), message(4)])
    await settle()
    expect(ids()).toEqual([2, 3, 4, 5])
    expect(list().map(({ pinned }) => Boolean(pinned))).toEqual([true, false, true, false])
    expect(list().map(({ isEdited }) => isEdited)).toEqual([true, false, false, true])
    expect(list()[1]?.reactionCounts).toEqual([{ e: '👍', n: 2, me: false }])
  })

  it('of an ended session is dropped, and so is one that a newer overtook', async () => {
    const [first, second, older] = [later<Message[]>(), later<Message[]>(), later<Message[]>()]
    page.mockReturnValueOnce(first.answer).mockReturnValueOnce(second.answer)
    store().openChannel(10)
    store().openChannel(10)
    second.resolve(Array.from({ length: 50 }, (_, i) => message(i + 51)))
    first.resolve([message(1)])
    await settle()
    expect(ids()).toHaveLength(50)

    page.mockReturnValueOnce(older.answer)
    const load = store()
      .loadOlder(10)
      .catch(() => {})
    expect(store().loadingOlder[10]).toBe(true)
    signOut()
    signIn(2)
    older.resolve([message(50)])
    await load
    expect(store()).toMatchObject({ messages: {}, loadingOlder: {}, hasOlder: {} })
  })

  it('of older messages joins the list, unless the list was replaced meanwhile', async () => {
    const full = (from: number) => Array.from({ length: 50 }, (_, i) => message(from + i))
    page.mockResolvedValueOnce(full(100))
    store().openChannel(10)
    await settle()
    const before = later<Message[]>()
    page.mockReturnValueOnce(before.answer)
    const first = store().loadOlder(10)
    tell('channel:message:deleted', { channelId: 10, messageId: 60 })
    before.resolve(full(50))
    await first
    expect(page).toHaveBeenLastCalledWith(10, 100, 50)
    expect(ids()).toHaveLength(99)

    const older = later<Message[]>()
    page.mockReturnValueOnce(older.answer)
    hold(999)
    const load = store().loadOlder(10)
    connect()
    await settle()
    older.resolve(full(0))
    await load
    expect(ids()[0]).toBe(800)
    expect(store()).toMatchObject({ hasOlder: { 10: true }, loadingOlder: { 10: false } })
  })
})

it('sees the hole behind what comes before the page that closes it', async () => {
  const full = (from: number) => Array.from({ length: 50 }, (_, i) => message(from + i))
  page.mockResolvedValueOnce(full(1))
  connect()
  store().openChannel(10)
  await settle()
  disconnect()
  const [failing, latest] = [later<Message[]>(), later<Message[]>()]
  page.mockReturnValueOnce(failing.answer).mockReturnValueOnce(latest.answer)
  hold(1000)
  connect()
  tell('channel:message:new', wire(1000))
  failing.reject(new ApiError('HTTP 502', 502))
  await vi.advanceTimersByTimeAsync(5000)
  latest.resolve(full(951))
  await settle()
  expect(ids()).toEqual(Array.from({ length: 200 }, (_, i) => i + 801))
  expect(store().hasOlder[10]).toBe(true)
})

it('keeps what is read there while more than a page of it was missed', async () => {
  connect()
  hold(60)
  store().openChannel(10)
  await settle()
  disconnect()
  hold(160)
  connect()
  await settle()
  expect(ids()).toEqual(Array.from({ length: 150 }, (_, i) => i + 11))
  expect(store().hasOlder[10]).toBe(true)
})

it('sees a hole that was announced before the connection went, though own messages came after it', async () => {
  const full = (from: number) => Array.from({ length: 50 }, (_, i) => message(from + i))
  page.mockResolvedValueOnce(full(1)).mockResolvedValueOnce(full(80))
  connect()
  store().openChannel(10)
  await settle()
  tell('channel:activity', { serverId: 1, channelId: 10, senderId: 2, messageId: 51 })
  store().send(10, { content: 'mine' })
  answer(0, { ok: true, message: wire(100) })
  disconnect()
  connect()
  await settle()
  expect(ids()).toEqual(full(80).map(({ id }) => id))
})

it.each([
  ['is asked for again when the service failed', new ApiError('HTTP 502', 502), [1]],
  ['is refused once', new ApiError('نه', 403), []],
])('the latest page %s', async (_, failure, shown) => {
  page.mockRejectedValueOnce(failure).mockResolvedValue([message(1)])
  connect()
  store().openChannel(10)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ids()).toEqual(shown)
  expect(page).toHaveBeenCalledTimes(1 + shown.length)
})

it('fetches a message that was announced but did not come', async () => {
  page.mockResolvedValueOnce([message(1)]).mockResolvedValueOnce([message(1), message(2), message(3)])
  connect()
  store().openChannel(10)
  await settle()
  for (const messageId of [2, 3])
    tell('channel:activity', { serverId: 1, channelId: 10, senderId: 2, messageId })
  tell('channel:message:new', wire(3))
  await vi.advanceTimersByTimeAsync(1000)
  expect(ids()).toEqual([1, 2, 3])
  tell('channel:activity', { serverId: 1, channelId: 10, senderId: 2, messageId: 4 })
  tell('channel:message:new', wire(4))
  await vi.advanceTimersByTimeAsync(1000)
  expect(page).toHaveBeenCalledTimes(2)
})

describe('a message', () => {
  it('is one bubble until its acknowledgement, and one message after it', async () => {
    connect()
    store().send(10, { content: 'hi', replyTo: 3 })
    const [bubble] = list()
    expect(bubble).toMatchObject({ content: 'hi', sending: true, senderName: 'User 1' })
    expect(sends()).toEqual([
      {
        channelId: 10,
        content: 'hi',
        type: 'text',
        replyTo: 3,
        tempId: bubble?.tempId,
        clientId: bubble?.clientId,
      },
    ])
    answer(0, { ok: true, message: wire(7, { clientId: bubble?.clientId }) })
    expect(ids()).toEqual([7])
    const confirmed = list()
    tell('channel:message:sent', { tempId: bubble?.tempId ?? '', message: wire(7) })
    expect(list()).toBe(confirmed)
  })

  it('fails without an acknowledgement, and is confirmed all the same by a late one', async () => {
    connect()
    store().send(10, { content: 'hi' })
    await vi.advanceTimersByTimeAsync(14_999)
    expect(list()[0]?.failed).toBeFalsy()
    await vi.advanceTimersByTimeAsync(1)
    expect(list()[0]).toMatchObject({ sending: false, failed: true, final: false })
    expect(toasted()).not.toBeNull()
    answer(0, { ok: true, message: wire(7) })
    expect(ids()).toEqual([7])
  })

  it('waits for the next connection when its own is dead', async () => {
    connect()
    store().send(10, { content: 'hi' })
    socket.isSilent = true
    await vi.advanceTimersByTimeAsync(15_000)
    expect(list()).toMatchObject([{ sending: true, failed: false }])
    connect()
    expect(sends()).toHaveLength(2)
    expect(toasted()).toBeNull()
  })

  it('goes again with the same ids after the connection was lost, without words about it', async () => {
    connect()
    store().send(10, { content: 'lost' })
    store().send(10, { content: 'refused' })
    answer(1, { ok: false, error: 'forbidden', message: 'نه' })
    useToast.getState().hide()
    disconnect()
    connect()
    expect(sends()).toHaveLength(3)
    expect(sends()[2]).toEqual(sends()[0])
    await vi.advanceTimersByTimeAsync(15_000)
    expect(list().map(({ failed, final }) => [failed, final])).toEqual([
      [true, false],
      [true, true],
    ])
    expect(toasted()).toBeNull()
    store().retry(10, list()[1]?.tempId ?? '')
    expect(sends()).toHaveLength(3)
    store().discard(10, list()[1]?.tempId ?? '')
    expect(list()).toHaveLength(1)
  })

  it.each([
    ['is stored', null, []],
    ['can be tried again', networkError(), [{ failed: true, final: false }]],
    ['can be tried again when there are too many', new ApiError('صبر', 403, 'rate'), [{ final: false }]],
    ['is refused for good', new ApiError('نه', 403), [{ failed: true, final: true }]],
    ['is not refused by a bare status', new ApiError('HTTP 404', 404), [{ failed: true, final: false }]],
  ])('sent without a connection goes over REST and %s', async (_what, failure, bubbles) => {
    const post = vi.spyOn(api, 'sendChannelMessage')
    if (failure) post.mockRejectedValue(failure)
    else post.mockImplementation(async (_id, { clientId }) => wire(7, { clientId }))
    store().send(10, { content: 'hi' })
    await settle()
    expect(list()).toMatchObject(failure ? bubbles : [{ id: 7, sending: false }])
    expect(socket.sent).toEqual([])
  })

  it('still on its way over REST goes over the next connection, before what is written then', async () => {
    const late = later<never>()
    const post = vi.spyOn(api, 'sendChannelMessage').mockReturnValue(late.answer)
    store().send(10, { content: 'hi' })
    connect()
    store().send(10, { content: 'later' })
    expect(sends()).toMatchObject([post.mock.calls[0]?.[1], { content: 'later' }])
    late.reject(networkError())
    await settle()
    expect(list()).toMatchObject([{ sending: true }, { sending: true }])
  })

  it('sent over REST is not shown to the next account', async () => {
    const stored = later<never>()
    vi.spyOn(api, 'sendChannelMessage').mockReturnValue(stored.answer)
    store().send(10, { content: 'hi' })
    signOut()
    signIn(2)
    stored.resolve(wire(7))
    await settle()
    expect(store().messages).toEqual({})
  })

  it('is overtaken over REST only when the service refused it', async () => {
    const failures = new Map([
      ['refused', new ApiError('نه', 403)],
      ['unheard', networkError()],
    ])
    const posted: string[] = []
    vi.spyOn(api, 'sendChannelMessage').mockImplementation(async (_id, { content, clientId }) => {
      posted.push(content)
      const failure = failures.get(content)
      failures.delete(content)
      if (failure) throw failure
      return wire(posted.length, { clientId })
    })
    connect()
    store().send(10, { content: 'lost' })
    disconnect()
    for (const content of ['refused', 'unheard', 'behind']) store().send(10, { content })
    await settle()
    expect(posted.splice(0)).toEqual(['lost', 'refused', 'unheard'])
    expect(list().map(({ failed, final }) => [failed, final])).toEqual([
      [false, undefined],
      [true, true],
      [true, false],
      [true, false],
    ])
    store().send(10, { content: 'now' })
    await settle()
    expect(posted).toEqual(['unheard', 'behind', 'now'])
  })

  it('holds the others back only once where the service fails at it over REST', async () => {
    vi.spyOn(api, 'sendChannelMessage').mockImplementation(async (_id, { content, clientId }) => {
      if (content === 'bad') throw new ApiError('HTTP 500', 500)
      return wire(1, { content, clientId })
    })
    for (const content of ['bad', 'good']) {
      store().send(10, { content })
      await settle()
    }
    expect(list().map(({ content, failed }) => [content, failed])).toEqual([
      ['good', false],
      ['bad', true],
    ])
  })

  it('quotes only what the service knows', () => {
    connect()
    for (const replyTo of [3, -3]) store().send(10, { content: 'answer', replyTo })
    expect(sends().map((sent) => sent.replyTo)).toEqual([3, null])
  })

  it('confirmed long after leaves no hole before what is held', async () => {
    const full = Array.from({ length: 50 }, (_, i) => message(100 + i))
    connect()
    store().send(10, { content: 'hi' })
    page.mockResolvedValueOnce(full)
    store().openChannel(10)
    await settle()
    answer(0, { ok: true, message: wire(7) })
    expect(ids()).toEqual(full.map(({ id }) => id))
  })

  it('carries a voice note only as a file and a GIF only as a picture', () => {
    connect()
    const voice = { duration: 2, waveform: null }
    const gif = { id: 'abcd', kind: 'gif' as const }
    store().send(10, { content: '', type: 'image', fileUrl: '/uploads/a', voice, gif })
    store().send(10, { content: '', type: 'file', fileUrl: '/uploads/a', voice, gif })
    expect(sends().map((sent) => [sent.voice?.duration, sent.gif])).toEqual([
      [undefined, gif],
      [2, undefined],
    ])
  })
})

describe('a restart', () => {
  const restart = () => {
    signOut({ dropOutbox: false })
    signIn()
  }

  it('shows what was written without a line, and sends it in its order under the same ids', async () => {
    vi.spyOn(api, 'sendChannelMessage').mockRejectedValue(networkError())
    for (const content of ['one', 'two']) store().send(10, { content })
    await settle()
    const written = list().map(({ content, clientId }) => ({ content, clientId }))
    restart()
    expect(list()).toMatchObject(written)
    page.mockResolvedValue([message(1)])
    store().openChannel(10)
    await settle()
    expect(list()).toMatchObject([{ id: 1 }, ...written.map((bubble) => ({ ...bubble, sending: true }))])

    connect()
    expect(sends()).toMatchObject(written)
    for (const [place, { clientId }] of sends().entries())
      answer(place, { ok: true, message: wire(place + 2, { clientId }) })
    expect(ids()).toEqual([1, 2, 3])
    expect(readOutboxText(1)).toBeNull()
  })

  it('finds a message whose answer was lost, and does not send it again', async () => {
    connect()
    store().send(10, { content: 'hi' })
    page.mockResolvedValue([message(7, { clientId: sends()[0]?.clientId })])
    restart()
    store().openChannel(10)
    await settle()
    connect()
    expect([ids(), sends(), readOutboxText(1)]).toEqual([[7], [], null])
  })

  it('brings back nothing that was refused for good, deleted, or written in a server that is lost', async () => {
    vi.spyOn(api, 'server').mockResolvedValue({ id: 1, channels: [{ id: 11 }] } as never)
    await store().loadServer(1)
    connect()
    for (const content of ['refused', 'deleted']) store().send(10, { content })
    answer(0, { ok: false, error: 'forbidden' })
    store().discard(10, list()[1]?.tempId ?? '')
    store().send(11, { content: 'lost' })
    tell('server:removed', { serverId: 1, reason: 'kicked' })
    restart()
    expect(store().messages).toEqual({})
  })
})

it('tells at once what was read first, and then the newest once a second', async () => {
  page.mockResolvedValue([message(1)])
  connect()
  store().openChannel(10)
  await settle()
  tell('channel:message:new', wire(2))
  tell('channel:message:new', wire(3))
  expect(socket.told('channel:read')).toEqual([{ channelId: 10, messageId: 1 }])

  // What comes while nobody looks is not read, though the timer of what was read still runs.
  const isActive = vi.spyOn(attention, 'isActive').mockReturnValue(false)
  tell('channel:message:new', wire(4))
  await vi.advanceTimersByTimeAsync(1000)
  expect(socket.told('channel:read').slice(1)).toEqual([{ channelId: 10, messageId: 3 }])
  isActive.mockReturnValue(true)
  store().readChannel(10)
  await vi.advanceTimersByTimeAsync(1000)
  expect(socket.told('channel:read').slice(2)).toEqual([{ channelId: 10, messageId: 4 }])
})

it('sends a reaction and its end one after the other', async () => {
  page.mockResolvedValue([message(1)])
  store().openChannel(10)
  await settle()
  const first = later<void>()
  const react = vi.spyOn(api, 'channelReaction').mockReturnValueOnce(first.answer).mockResolvedValue()
  void store().toggleReaction(10, 1, '👍')
  void store().toggleReaction(10, 1, '👍')
  await settle()
  expect(react).toHaveBeenCalledOnce()
  first.resolve()
  await settle()
  expect(react.mock.calls.map(([, , , on]) => on)).toEqual([true, false])
})

it('takes a refused reaction back, and only in the account that gave it', async () => {
  page.mockResolvedValue([message(1, { reactionCounts: [{ e: '👍', n: 2, me: false }] })])
  store().openChannel(10)
  await settle()
  const refusal = later<void>()
  vi.spyOn(api, 'channelReaction').mockReturnValue(refusal.answer)
  const toggle = store().toggleReaction(10, 1, '👍')
  expect(list()[0]?.reactionCounts).toEqual([{ e: '👍', n: 3, me: true }])
  tell('channel:reaction', { channelId: 10, messageId: 1, e: '👍', n: 5, userId: 3, on: true })
  expect(list()[0]?.reactionCounts).toEqual([{ e: '👍', n: 5, me: true }])
  refusal.reject(new ApiError('زیاد', 400, 'too_many'))
  await toggle
  expect(list()[0]?.reactionCounts).toEqual([{ e: '👍', n: 4, me: false }])
  expect(useToast.getState().icon).toBe('⚠️')
})

it('keeps a reaction whose answer was lost', async () => {
  page.mockResolvedValue([message(1)])
  store().openChannel(10)
  await settle()
  vi.spyOn(api, 'channelReaction').mockRejectedValueOnce(networkError()).mockResolvedValue()
  await store().toggleReaction(10, 1, '👍')
  expect(list()[0]?.reactionCounts).toEqual([{ e: '👍', n: 1, me: true }])
})

it('shows who types until they stop, write, or say nothing more', async () => {
  page.mockResolvedValue([message(1)])
  store().openChannel(10)
  await settle()
  const typing = (userId: number) =>
    tell('channel:typing:start', { channelId: 10, userId, username: `u${userId}`, displayName: '' })
  // The first is the user, on another device.
  for (const userId of [1, 2, 3, 4]) typing(userId)
  tell('channel:typing:stop', { channelId: 10, userId: 3 })
  tell('channel:message:new', wire(2, { senderId: 4 }))
  expect(store().typing[10]).toEqual({ 2: 'u2' })
  await vi.advanceTimersByTimeAsync(4000)
  typing(2)
  await vi.advanceTimersByTimeAsync(4000)
  expect(store().typing[10]).toEqual({ 2: 'u2' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(store().typing[10]).toEqual({})
})

it('changes only the record that an event is about', async () => {
  page.mockResolvedValue([message(1), message(2)])
  store().openChannel(10)
  store().openChannel(11)
  await settle()
  const before = store().messages
  tell('channel:message:edited', { channelId: 10, messageId: 2, content: 'new' })
  expect(list()[0]).toBe(before[10]?.[0])
  expect(store().messages[11]).toBe(before[11])
  const edited = store().messages
  tell('channel:message:deleted', { channelId: 10, messageId: 99 })
  store().openChannel(10)
  expect(store().messages).toBe(edited)
})
