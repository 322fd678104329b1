import { beforeEach, describe, expect, it } from 'vitest'
import { aConversation, aMessage, aUser } from '@/messaging/testRecords'
import { useToast } from '@/ui/toast/toast'
import { readOutboxText } from './outboxFile'
import { SEND_ACK_MS } from './outboxRules'
import { settle, testChat } from './testChat'

beforeEach(() => localStorage.clear())

async function online() {
  const t = testChat()
  await t.signIn()
  await t.connect()
  await t.chat().openConversation(1)
  return t
}

const contents = (t: ReturnType<typeof testChat>) => t.list(1).map(({ content }) => content)

describe('a send', () => {
  it('leaves the row to the newest one while those before it are confirmed', async () => {
    const t = await online()
    for (const text of ['one', 'two']) t.chat().sendText(1, text)
    for (const [place, lastMessageId] of [10, 11].entries()) {
      const send = t.sends()[place]!
      send.answer(null, { ok: true, message: t.stored(send, lastMessageId) })
      expect(t.row(1)).toMatchObject({ lastMessage: 'two', lastMessageId })
    }
  })

  it.each(['acknowledgement, then event', 'event, then acknowledgement'])(
    'stands once: %s',
    async (order) => {
      const t = await online()
      t.chat().sendText(1, '  hello ')
      expect(t.list(1)).toMatchObject([{ id: expect.any(Number), content: 'hello', sending: true }])
      expect(t.row(1)).toMatchObject({ lastMessage: 'hello' })

      const [send] = t.sends()
      const message = t.stored(send!, 10)
      const { tempId, clientId } = send!.payload as { tempId: string; clientId: string }
      const steps = [
        () => send!.answer(null, { ok: true, message }),
        () => t.event('message:sent', { tempId, clientId, message }),
      ]
      if (order.startsWith('event')) steps.reverse()
      for (const step of steps) await step()

      expect(t.list(1)).toHaveLength(1)
      expect(t.list(1)[0]).toMatchObject({ id: 10, clientId, sending: false })
      expect(readOutboxText(1)).toBeNull()
    },
  )

  it('is not undone by news of it that come late', async () => {
    const t = await online()
    t.chat().sendText(1, 'hello')
    const message = t.stored(t.sends()[0]!, 10)
    t.sends()[0]!.answer(null, { ok: true, message })
    await t.event('message:edited', { conversationId: 1, messageId: 10, content: 'good day' })
    await t.event('message:sent', { tempId: 'gone', clientId: message.clientId!, message })
    expect([contents(t), t.row(1)?.lastMessage]).toEqual([['good day'], 'good day'])

    await t.event('message:deleted', { conversationId: 1, messageId: 10 })
    await t.event('message:sent', { tempId: 'gone', clientId: message.clientId!, message })
    expect(t.list(1)).toMatchObject([{ id: 10, isDeleted: true }])
    expect(t.row(1)?.lastMessage).not.toBe('hello')
  })

  it('keeps its bubble when the preview is already somebody else’s newer message', async () => {
    const t = await online()
    t.chat().sendText(1, 'mine')
    const mine = t.stored(t.sends()[0]!, 10)
    await t.clock.pass(2000)
    await t.event('message:new', aMessage({ id: 11, content: 'theirs', createdAt: '2025-01-01 12:00:02' }))
    t.sends()[0]!.answer(null, { ok: true, message: mine })
    expect(t.row(1)?.lastMessage).toBe('theirs')
    expect(contents(t)).toEqual(['mine', 'theirs'])
  })

  it('rises to the top of the list, however slow the clock', async () => {
    const later = { lastMessageTime: '2025-01-01 12:10:00', lastMessageId: 5 }
    const t = testChat({ rows: [aConversation({ id: 2, ...later }), aConversation({ id: 1, ...later })] })
    await t.signIn()
    t.chat().sendText(1, 'hello')
    expect([t.row(1)?.lastMessage, t.row(1)?.lastMessageId]).toEqual(['hello', 5])
    await t.chat().fetchConversations()
    expect(t.row(1)?.lastMessage).toBe('hello')
    expect(t.chat().conversations.map(({ id }) => id)).toEqual([1, 2])
  })

  it('read before its answer came shows as read', async () => {
    const t = await online()
    t.chat().sendText(1, 'hello')
    await t.event('message:seen', { conversationId: 1, messageId: 10, userId: 2 })
    t.sends()[0]!.answer(null, { ok: true, message: t.stored(t.sends()[0]!, 10) })
    expect(t.list(1)).toMatchObject([{ id: 10, isSeen: true }])
  })

  it('goes out again under the same ids when no answer came', async () => {
    const t = await online()
    t.chat().sendText(1, 'hello')
    await t.clock.pass(SEND_ACK_MS)
    expect(t.list(1)).toMatchObject([{ failed: true, failReason: 'timeout' }])

    t.chat().retryMessage(1, t.list(1)[0]!.tempId!)
    expect(t.list(1)).toMatchObject([{ sending: true, failed: false }])
    const [first, second] = t.sends()
    expect(second!.payload).toEqual(first!.payload)
    second!.answer(null, { ok: true, message: t.stored(second!, 10) })
    first!.answer(null, { ok: true, message: t.stored(first!, 10) })
    expect(t.list(1).map(({ id }) => id)).toEqual([10])
  })

  it('waits for the next connection when its own is dead', async () => {
    const t = await online()
    t.service.isSilent = true
    t.chat().sendText(1, 'hello')
    await t.clock.pass(SEND_ACK_MS)
    expect(t.list(1)).toMatchObject([{ sending: true, failed: false }])
    await t.connect()
    expect(t.sends()).toHaveLength(2)
  })

  it('waits quietly while the connection is gone, and goes out at the next', async () => {
    const t = await online()
    t.chat().sendText(1, 'in flight')
    const [lost] = t.sends()
    await t.disconnect()
    lost!.answer(new Error('socket has been disconnected'))
    t.chat().sendText(1, 'offline')
    expect(t.list(1)).toMatchObject([{ sending: true, failed: false }, { sending: true }])

    await t.connect()
    expect(t.sends().map(({ payload }) => payload.content)).toEqual(['in flight', 'in flight', 'offline'])
    expect(t.sends()[1]!.payload).toEqual(lost!.payload)
  })

  it('is not doubled by a reconnect while it is still under way', async () => {
    const t = await online()
    t.chat().sendText(1, 'hello')
    await t.connect()
    expect(t.sends()).toHaveLength(1)
  })

  it.each([
    { answer: { ok: false, error: 'rate' }, reason: 'rate', final: undefined, shown: null },
    { answer: '<html>', reason: 'server', final: undefined, shown: null },
    { answer: { ok: false, error: 'not_member' }, reason: 'not_member', final: true, shown: null },
    { answer: { ok: false, error: 'blocked' }, reason: 'blocked', final: true, shown: '⛔' },
  ])('refused with $reason offers what still helps', async ({ answer, reason, final, shown }) => {
    useToast.setState({ icon: null })
    const t = await online()
    t.chat().sendText(1, 'hello')
    t.sends()[0]!.answer(null, answer)
    const [bubble] = t.list(1)
    expect(bubble).toMatchObject({ sending: false, failed: true, failReason: reason })
    expect(bubble?.final).toBe(final)
    expect(useToast.getState().icon).toBe(shown)

    t.chat().retryMessage(1, bubble!.tempId!)
    expect(t.sends()).toHaveLength(final ? 1 : 2)
    t.chat().discardMessage(1, bubble!.tempId!)
    expect(t.list(1)).toEqual([])
    expect(readOutboxText(1)).toBeNull()
  })

  it('discarded, takes its preview along', async () => {
    const t = await online()
    await t.event('message:new', aMessage({ id: 5, content: 'before' }))
    t.chat().sendText(1, 'never mind')
    t.chat().deleteMessage(1, t.list(1).at(-1)!.id)
    expect(contents(t)).toEqual(['before'])
    expect(t.row(1)?.lastMessage).toBe('before')
    t.sends()[0]!.answer(null, { ok: true, message: t.stored(t.sends()[0]!, 10) })
    expect(contents(t)).toEqual(['before'])
  })

  it('confirmed after its history was cleared, does not come back', async () => {
    const t = await online()
    await t.event('message:new', aMessage({ id: 5 }))
    t.chat().sendText(1, 'late')
    await t.event('chat:cleared', { conversationId: 1, clearedId: 10 })
    expect(contents(t)).toEqual(['late'])
    t.sends()[0]!.answer(null, { ok: true, message: t.stored(t.sends()[0]!, 10) })
    expect(t.list(1)).toEqual([])
    expect(t.row(1)?.lastMessage).toBeNull()
  })

  it('sends nothing for blanks, and quotes only what the service knows', async () => {
    const t = await online()
    t.chat().sendText(1, ' \n ')
    expect(t.sent.filter(({ event }) => event !== 'conversation:join')).toEqual([])
    t.chat().sendText(1, 'answer', -3)
    expect(t.sends()[0]!.payload.replyTo).toBeNull()
  })
})

describe('a restart in the middle of a send', () => {
  async function restarted(arrived: boolean) {
    const before = await online()
    before.chat().sendText(1, 'hello')
    const [send] = before.sends()
    const after = testChat()
    if (arrived) after.service.messages[1] = [before.stored(send!, 10)]
    await after.signIn()
    return { after, send: send! }
  }

  it('sends it once more, under the same ids', async () => {
    const { after, send } = await restarted(false)
    expect(after.row(1)?.lastMessage).toBe('hello')
    await after.connect()
    expect(after.sends().map(({ payload }) => payload)).toEqual([send.payload])

    await after.chat().openConversation(1)
    expect(after.list(1)).toMatchObject([{ content: 'hello', sending: true }])
    after.sends()[0]!.answer(null, { ok: true, message: after.stored(send, 10) })
    expect(after.list(1).map(({ id }) => id)).toEqual([10])
    expect(readOutboxText(1)).toBeNull()
  })

  it('finds it in the history and sends nothing', async () => {
    const { after } = await restarted(true)
    await after.chat().openConversation(1)
    expect(after.list(1)).toMatchObject([{ id: 10, content: 'hello' }])
    await after.connect()
    expect(after.sends()).toEqual([])
  })

  it('leaves no hole when the answer tells of a message from long ago', async () => {
    const { after, send } = await restarted(true)
    const [sent] = after.service.messages[1]!
    const others = Array.from({ length: 120 }, (_, i) => aMessage({ id: i + 11 }))
    after.service.messages[1] = [sent!, ...others]
    await after.connect()
    await after.chat().openConversation(1)
    after.sends()[0]!.answer(null, { ok: true, message: after.stored(send, 10) })
    await after.event('message:new', aMessage({ id: 12 }))
    while (after.chat().hasOlder[1]) await after.chat().loadOlder(1)
    expect(after.list(1).map(({ id }) => id)).toEqual([10, ...others.map(({ id }) => id)])
  })

  it('loses no answer that comes before the history, in whatever order', async () => {
    const t = testChat()
    await t.signIn()
    for (const text of ['one', 'two']) t.chat().sendText(1, text)
    await t.connect()
    t.service.messages[1] = Array.from({ length: 80 }, (_, i) => aMessage({ id: i + 1 }))
    const release = t.holdAnswers()
    const opening = t.chat().openConversation(1)
    await settle()
    const [one, two] = t.sends()
    two!.answer(null, { ok: true, message: t.stored(two!, 82) })
    one!.answer(null, { ok: true, message: t.stored(one!, 81) })
    await t.event('message:new', aMessage({ id: 3 }))
    await release()
    await opening
    expect(t.list(1).map(({ id }) => id)).toEqual(Array.from({ length: 52 }, (_, i) => i + 31))
  })

  it('does not leave a bubble that nobody sends', async () => {
    const { after } = await restarted(false)
    await after.connect()
    after.sends()[0]!.answer(null, { ok: false, error: 'rate' })
    await after.chat().openConversation(1)
    expect(after.list(1)).toMatchObject([{ sending: true }])
    expect(after.sends()).toHaveLength(2)
  })
})

it('loses nothing when two tabs of an account write at a time', async () => {
  const [tab, other] = [testChat(), testChat()]
  for (const t of [tab, other]) await t.signIn()
  tab.chat().sendText(1, 'one')
  await other.clock.pass(1000)
  other.chat().sendText(1, 'two')
  await other.connect()
  other.sends()[0]!.answer(null, { ok: true, message: other.stored(other.sends()[0]!, 10) })

  const later = testChat()
  await later.signIn()
  await later.connect()
  expect(later.sends().map(({ payload }) => payload.content)).toEqual(['one'])
})

it('keeps what waits of one account away from the other', async () => {
  const t = testChat()
  await t.signIn()
  t.chat().sendText(1, 'of the first')
  await t.signIn(aUser({ id: 2 }))
  await t.connect()
  await t.chat().openConversation(1)
  expect(t.sends()).toEqual([])
  expect(t.list(1)).toEqual([])

  await t.finish(t.chat().switchAccount(1))
  await t.connect()
  expect(t.sends().map(({ payload }) => payload.content)).toEqual(['of the first'])
})
