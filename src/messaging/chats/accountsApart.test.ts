import { expect, it } from 'vitest'
import { chanceFrom } from '@/core/testChance'
import { aConversation, aMessage, aUser } from '@/messaging/testRecords'
import { outage, settle, testChat } from './testChat'

/** Account 1 has the chats 11 and 12, account 2 the chats 21 and 22. */
const chatsOf = (userId: number) => [userId * 10 + 1, userId * 10 + 2]
const ownerOf = (chatId: number) => Math.floor(chatId / 10)

it.each([1, 2, 3])('two accounts that take turns never see or ask for the other’s: seed %i', async (seed) => {
  localStorage.clear()
  const { random, oneOf } = chanceFrom(seed)
  const t = testChat({ rows: [] })
  const history = Array.from({ length: 120 }, (_, i) => aMessage({ id: i + 1 }))
  for (const conversationId of [...chatsOf(1), ...chatsOf(2)]) {
    t.service.messages[conversationId] = history.map((message) => ({ ...message, conversationId }))
  }

  const me = () => t.chat().user?.id ?? 0
  const mine = () => oneOf(chatsOf(me()))
  const enter = (id: number) => {
    t.service.rows = chatsOf(id).map((chatId) => aConversation({ id: chatId, lastMessageId: 120 }))
    return t.signIn(aUser({ id }))
  }
  const releases: (() => Promise<void>)[] = []
  const start = (step: Promise<unknown>) => void step.catch(() => {})
  let lastId = 120
  const steps: (() => unknown)[] = [
    () => enter(oneOf([1, 2])),
    () => t.connect(),
    () => t.disconnect(),
    () => t.clock.pass(random() * 8000),
    () => void releases.push(t.holdAnswers()),
    () => releases.shift()?.(),
    () => t.service.failures.push(outage()),
    () => oneOf(t.sends())?.answer(null, { ok: false, error: 'rate' }),
    () => start(t.chat().openConversation(mine())),
    () => t.chat().closeConversation(mine()),
    () => t.chat().focusConversation(mine()),
    () => start(t.chat().loadOlder(mine())),
    () => start(t.chat().fetchConversations()),
    () => start(t.chat().muteConversation(mine(), 60)),
    () => start(t.chat().clearHistory(mine())),
    () => start(t.chat().leaveGroup(mine())),
    () => t.chat().sendText(mine(), `by ${me()}`),
    () => t.event('message:new', aMessage({ id: ++lastId, conversationId: mine() })),
    () => t.event('message:deleted', { conversationId: mine(), messageId: lastId }),
  ]

  await enter(1)
  for (let step = 0; step < 300; step++) {
    const before = { user: me(), requests: t.requests.length, sent: t.sent.length }
    const chosen = oneOf(steps)
    await chosen()
    await settle()

    const { conversations, messages } = t.chat()
    const asked = t.requests.slice(before.requests).flatMap((request) => request.match(/\d+/)?.[0] ?? [])
    const told = t.sent.slice(before.sent).map(({ payload }) => payload.conversationId)
    const touched = [...Object.keys(messages), ...conversations.map(({ id }) => id)]
    // In the step that changes the account both of them may still ask for their own.
    if (before.user === me()) touched.push(...asked, ...told.map(Number))
    const foreign = touched.filter((chatId) => ownerOf(Number(chatId)) !== me())
    const bubbles = Object.values(messages).flatMap((list) => list.filter(({ tempId }) => tempId))
    expect(foreign, `step ${step}: ${String(chosen)}`).toEqual([])
    expect(bubbles.filter(({ senderId }) => senderId !== me())).toEqual([])
  }
})
