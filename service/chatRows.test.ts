import { expect, it, vi } from 'vitest'
import { pause } from '@/core/pause'
import type { Conversation } from '@/core/protocol'
import { chanceFrom } from '@/core/testChance'
import { startApp, type TestApp } from './testApp'
import { service } from './testLive'

/** Two devices of one person, and somebody they talk to. */
const DEVICES = ['sara', 'sara', 'omid']
const ROUNDS = Number(process.env.ROUNDS) || 12
const STEPS = 10

const seed = Number(process.env.ROWS_SEED) || Date.now() % 1_000_000
const { random, below, oneOf } = chanceFrom(seed)

const told = (row: Conversation | undefined) =>
  row && {
    unread: [row.unreadCount, row.mentionCount, row.manualUnread],
    last: [row.lastMessageId, row.lastMessageType, row.lastMessage, row.lastMessageTime],
    by: [row.lastSenderId, row.lastSenderName],
  }

/** Opens a chat in place of the one on screen, or goes back to the list. */
function show({ chat }: TestApp, chatId: number | null): void {
  const { activeConversationId: shown, closeConversation, focusConversation, openConversation } = chat()
  if (shown !== null) {
    focusConversation(shown)()
    closeConversation(shown)
  }
  if (chatId === null) return
  focusConversation(chatId)
  openConversation(chatId).catch(() => {})
}

/** One thing that a person does, or that happens to their line. */
async function step(app: TestApp, chatId: number): Promise<void> {
  const chat = app.chat()
  const mine = chat.messages[chatId]
    ?.slice(-4)
    .filter(({ id, senderId }) => id > 0 && senderId === chat.user?.id)
  const message = oneOf(mine ?? [])
  await oneOf<() => unknown>([
    () => chat.sendText(chatId, `${app.name} @omid ${below(1000)}`),
    () => chat.sendText(chatId, `${app.name} ${below(1000)}`),
    () => message && chat.editMessage(chatId, message.id, `${message.content}!`),
    () => message && chat.deleteMessage(chatId, message.id),
    () => message && chat.deleteMessage(chatId, message.id),
    () => show(app, chatId),
    () => show(app, chatId),
    () => show(app, null),
    () => void chat.fetchConversations(),
    () => random() < 0.2 && chat.clearHistory(chatId),
    () => random() < 0.2 && service.control.cutSockets({ user: app.name }),
    () => service.control.addFault({ on: 'GET /chats', what: 'hold', times: 1 }),
    () => service.control.addFault({ on: 'GET /chats/:id/messages', what: 'hold', times: 1 }),
    () => service.control.releaseHeld({}),
    () => pause(random() * 40),
  ])()
}

it(
  'the chats list says what the service says, whatever was written, read or taken back',
  async () => {
    const apps: TestApp[] = []
    for (const name of DEVICES) apps.push(await startApp(name, service))
    const omid = await apps[2]!.rest<Conversation[]>('/chats')
    const shared = (await apps[0]!.rest<Conversation[]>('/chats')).filter(({ id, isService }) =>
      omid.some((row) => row.id === id && !isService),
    )
    for (let round = 1; round <= ROUNDS; round += 1) {
      for (let i = 0; i < STEPS; i += 1) await step(oneOf(apps), oneOf(shared).id)
      service.control.liftFaults()
      const compare = async () => {
        for (const app of apps) {
          expect(app.chat().socketConnected).toBe(true)
          const rows = await app.rest<Conversation[]>('/chats')
          for (const { id } of shared) {
            const shown = told(app.chat().conversations.find((row) => row.id === id))
            expect(shown, `${app.name}, round ${round}, seed ${seed}`).toEqual(
              told(rows.find((row) => row.id === id)),
            )
          }
        }
      }
      await vi.waitFor(compare, { timeout: 8000, interval: 50 })
    }
    for (const app of apps) app.kill()
  },
  ROUNDS * 9000,
)
