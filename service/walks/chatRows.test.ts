import { expect, it } from 'vitest'
import type { Conversation } from '@/core/protocol'
import { seeds } from '@/core/testChance'
import { createAccount } from '../accounts/newAccounts'
import type { Service } from '../base/service'
import { conversationOf, newChat } from '../chats/chats'
import type { TestApp } from '../testApp'
import { pass, virtualApps } from './virtualApps'

/** Two devices of one person, and somebody they talk to. */
const DEVICES = ['sara', 'sara', 'omid']
const ROUNDS = 20
const STEPS = 10

function seedChats(service: Service): void {
  const people = [...new Set(DEVICES)].map(
    (username) => createAccount(service, { user: { username } }).user.id,
  )
  for (const kind of ['private', 'group', 'group'] as const) newChat(service, kind, people)
}

const { service, control, apps, begin } = await virtualApps(DEVICES, seedChats)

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

it.each(seeds(process.env.WALKS))(
  'the chats list says what the service says, whatever was written, read or taken back: seed %i',
  async (seed) => {
    const { random, below, oneOf } = await begin(seed)
    const chats = [...service.world.chats.values()]

    /** One thing that a person does, or that happens to their line. */
    function step(app: TestApp, chatId: number): void {
      const chat = app.chat()
      const latest = chat.messages[chatId]?.slice(-4) ?? []
      const message = oneOf(latest.filter(({ id, senderId }) => id > 0 && senderId === app.id))
      oneOf<() => unknown>([
        () => chat.sendText(chatId, `${app.name} @omid ${below(1000)}`),
        () => chat.sendText(chatId, `${app.name} ${below(1000)}`),
        () => message && chat.editMessage(chatId, message.id, `${message.content}!`),
        () => message && chat.deleteMessage(chatId, message.id),
        () => message && chat.deleteMessage(chatId, message.id),
        () => show(app, chatId),
        () => show(app, chatId),
        () => show(app, null),
        () => void chat.fetchConversations(),
        () => random() < 0.2 && void chat.clearHistory(chatId),
        () => random() < 0.2 && control.cutSockets({ user: app.name }),
        () => control.addFault({ on: 'GET /chats', what: 'hold', times: 1 }),
        () => control.addFault({ on: 'GET /chats/:id/messages', what: 'hold', times: 1 }),
        () => control.releaseHeld(),
      ])()
    }

    for (let round = 1; round <= ROUNDS; round += 1) {
      for (let count = 0; count < STEPS; count += 1) {
        step(oneOf(apps), oneOf(chats).id)
        await pass(below(40))
      }
      control.liftFaults()
      await pass(60_000)
      for (const app of apps)
        for (const chat of chats) {
          const row = app.chat().conversations.find(({ id }) => id === chat.id)
          expect(told(row), `${app.name}, round ${round}`).toEqual(
            told(conversationOf(service, chat, app.id)),
          )
        }
    }
  },
)
