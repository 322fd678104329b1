import { expect, it } from 'vitest'
import type { Message } from '@/core/protocol'
import { seeds } from '@/core/testChance'
import { createAccount } from '../accounts/newAccounts'
import type { Service } from '../base/service'
import type { Chat, Room } from '../base/world'
import { newChat } from '../chats/chats'
import { messageView } from '../chats/messageViews'
import { newCommunitySeat } from '../servers/communities'
import { addRoom, createCommunity } from '../servers/newCommunity'
import type { TestApp } from '../testApp'
import { pass, virtualApps } from './virtualApps'

const USERS = ['sara', 'omid']
const MESSAGES = 1000
const PAGE = 50

function seedTalk(service: Service): void {
  const [sara, omid] = USERS.map((username) => createAccount(service, { user: { username } }).user.id)
  newChat(service, 'private', [sara!, omid!])
  const community = createCommunity(service, { name: 'one', ownerId: sara! })
  community.members.set(omid!, newCommunitySeat(community))
  addRoom(service, community, 'a', 'text')
}

const { service, control, line, apps, begin, restart } = await virtualApps(USERS, seedTalk)

type Shown = Pick<Message, 'id' | 'senderId' | 'content' | 'isEdited' | 'isSeen' | 'reactions'>

interface Place {
  open: (app: TestApp) => void
  close: (app: TestApp) => void
  send: (app: TestApp, text: string) => void
  stored: () => Chat | Room
  shown: (app: TestApp) => Shown[]
  loadAll: (app: TestApp) => Promise<unknown>
  /** Changes one of the user's own messages by one more "!", or reacts to one of the others. */
  change?: (app: TestApp, message: Shown) => void
  /** Any of them may be lost, late or doubled. */
  answers: string[]
  news: string
}

const chatId = () => [...service.world.chats.keys()][0]!
const roomId = () => [...service.world.rooms.keys()][0]!

const places: Record<string, Place> = {
  chat: {
    open({ chat }) {
      chat()
        .openConversation(chatId())
        .catch(() => {})
    },
    close: ({ chat }) => chat().closeConversation(chatId()),
    send: ({ chat }, text) => chat().sendText(chatId(), text),
    stored: () => service.world.chats.get(chatId())!,
    shown: ({ chat }) => chat().messages[chatId()] ?? [],
    loadAll: async ({ chat }) => {
      while (chat().hasOlder[chatId()]) await chat().loadOlder(chatId())
    },
    change({ chat, id }, message) {
      if (message.senderId === id) chat().editMessage(chatId(), message.id, `${message.content}!`)
      else chat().reactToMessage(chatId(), message.id, '👍')
    },
    answers: ['message:send', 'message:sent', 'GET /chats/:id/messages', 'GET /chats'],
    news: 'message:new',
  },
  channel: {
    open: ({ channels }) => channels().openChannel(roomId()),
    close: ({ channels }) => channels().closeChannel(roomId()),
    send: ({ channels }, text) => channels().send(roomId(), { content: text }),
    stored: () => service.world.rooms.get(roomId())!,
    shown: ({ channels }) => channels().messages[roomId()] ?? [],
    loadAll: async ({ channels }) => {
      while (channels().hasOlder[roomId()]) await channels().loadOlder(roomId())
    },
    answers: [
      'channel:message',
      'channel:message:sent',
      'GET /channels/:id/messages',
      'POST /channels/:id/messages',
    ],
    news: 'channel:message:new',
  },
}

const walks = seeds(process.env.WALKS ?? '1').flatMap((seed) =>
  Object.keys(places).map((place) => ({ seed, place })),
)

it.each(walks)(
  'a thousand messages arrive once, and alike for all: $place, seed $seed',
  async ({ seed, place }) => {
    const { below, oneOf } = await begin(seed)
    const { open, close, send, change, stored, shown, loadAll, answers, news } = places[place]!
    apps.forEach(open)
    const written = new Map<number, string[]>(apps.map(({ id }) => [id, []]))

    const troubles: ((app: TestApp) => unknown)[] = [
      ({ name }) => (line(name).slowMs = oneOf([20, 300, 1500])),
      open,
      close,
      ({ name }) => control.closeSockets({ user: name }),
      ({ name }) => control.cutSockets({ user: name }),
      ({ name }) => control.freezeSockets({ user: name }),
      ({ name }) => line(name).goDown(),
      ({ name }) => (line(name).isDown = false),
      ({ name }) => (line(name).isDown = false),
      () => control.addFault({ on: oneOf(answers), what: oneOf(['drop', 'repeat', 'hold']), times: 1 }),
      () => control.addFault({ on: oneOf(answers), what: 'delay', ms: 3000, times: 5 }),
      () => control.addFault({ on: news, what: 'repeat', times: 3 }),
      () => control.releaseHeld(),
      async (app) => {
        if (below(10) === 0) open(await restart(app))
      },
    ]
    for (let count = 0; count < MESSAGES; count += 1) {
      const app = oneOf(apps)
      const text = `${app.name} ${count}`
      send(app, text)
      written.get(app.id)!.push(text)
      const latest = shown(app).slice(-8)
      if (latest.length && below(4) === 0) change?.(app, oneOf(latest))
      if (below(4) === 0) await oneOf(troubles)(oneOf(apps))
      await pass(oneOf([0, 0, 10, 300, 3000]))
    }

    control.liftFaults()
    for (const { name } of apps) {
      line(name).isDown = false
      control.cutSockets({ user: name })
    }
    apps.forEach(open)
    await pass(60_000)
    for (const { id } of apps) {
      const own = stored().messages.filter(({ senderId }) => senderId === id)
      expect(own.map(({ content }) => content.replace(/!+$/, ''))).toEqual(written.get(id))
    }
    /** Changes that were missed are caught up with in the latest page alone. */
    const told = (list: Shown[]) =>
      list.map(({ id, content, isEdited, isSeen, reactions = [] }, at) =>
        at < list.length - PAGE ? id : { id, content, isEdited, isSeen, reactions },
      )
    for (const app of apps) {
      const loading = loadAll(app)
      await pass(60_000)
      await loading
      const views = stored().messages.map((message) => messageView(service, stored(), message, app.id))
      expect(told(shown(app))).toEqual(told(views))
    }
  },
)
