import { expect, it } from 'vitest'
import type { Message } from '@/core/protocol'
import { seeds } from '@/core/testChance'
import { createAccount } from '../accounts/newAccounts'
import type { Service } from '../base/service'
import { newChat } from '../chats/chats'
import { newCommunitySeat } from '../servers/communities'
import { addRoom, createCommunity } from '../servers/newCommunity'
import type { TestApp } from '../testApp'
import { pass, virtualApps } from './virtualApps'

const USERS = ['sara', 'omid']
const MESSAGES = 1000

function seedTalk(service: Service): void {
  const [sara, omid] = USERS.map((username) => createAccount(service, { user: { username } }).user.id)
  newChat(service, 'private', [sara!, omid!])
  const community = createCommunity(service, { name: 'one', ownerId: sara! })
  community.members.set(omid!, newCommunitySeat(community))
  addRoom(service, community, 'a', 'text')
}

const { service, control, line, apps, begin, restart } = await virtualApps(USERS, seedTalk)

interface Place {
  open: (app: TestApp) => unknown
  send: (app: TestApp, text: string) => void
  stored: () => Pick<Message, 'id' | 'senderId' | 'content'>[]
  shown: (app: TestApp) => Pick<Message, 'id' | 'content'>[]
  loadAll: (app: TestApp) => Promise<unknown>
  /** Any of them may be lost, late or doubled. */
  answers: string[]
  news: string
  /** Otherwise an ended app loses what it has not sent. */
  isOutbox: boolean
}

const chatId = () => [...service.world.chats.keys()][0]!
const roomId = () => [...service.world.rooms.keys()][0]!

const places: Record<string, Place> = {
  chat: {
    open: ({ chat }) =>
      chat()
        .openConversation(chatId())
        .catch(() => {}),
    send: ({ chat }, text) => chat().sendText(chatId(), text),
    stored: () => service.world.chats.get(chatId())!.messages,
    shown: ({ chat }) => chat().messages[chatId()] ?? [],
    loadAll: async ({ chat }) => {
      while (chat().hasOlder[chatId()]) await chat().loadOlder(chatId())
    },
    answers: ['message:send', 'message:sent', 'GET /chats/:id/messages', 'GET /chats'],
    news: 'message:new',
    isOutbox: true,
  },
  channel: {
    open: ({ channels }) => channels().openChannel(roomId()),
    send: ({ channels }, text) => channels().send(roomId(), { content: text }),
    stored: () => service.world.rooms.get(roomId())!.messages,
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
    isOutbox: false,
  },
}

const walks = seeds(process.env.WALKS ?? '1').flatMap((seed) =>
  Object.keys(places).map((place) => ({ seed, place })),
)

it.each(walks)(
  'a thousand messages arrive once, and alike for all: $place, seed $seed',
  async ({ seed, place }) => {
    const { below, oneOf } = await begin(seed)
    const { open, send, stored, shown, loadAll, answers, news, isOutbox } = places[place]!
    for (const app of apps) open(app)
    const written = new Map<number, string[]>(apps.map(({ id }) => [id, []]))

    const troubles: ((app: TestApp) => unknown)[] = [
      ({ name }) => (line(name).slowMs = oneOf([20, 300, 1500])),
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
        if (isOutbox && below(10) === 0) open(await restart(app))
      },
    ]
    for (let count = 0; count < MESSAGES; count += 1) {
      const app = oneOf(apps)
      const text = `${app.name} ${count}`
      send(app, text)
      written.get(app.id)!.push(text)
      if (below(4) === 0) await oneOf(troubles)(oneOf(apps))
      await pass(oneOf([0, 0, 10, 300, 3000]))
    }

    control.liftFaults()
    for (const { name } of apps) {
      line(name).isDown = false
      control.cutSockets({ user: name })
    }
    await pass(60_000)
    for (const { id } of apps) {
      const own = stored().filter(({ senderId }) => senderId === id)
      expect(own.map(({ content }) => content)).toEqual(written.get(id))
    }
    const told = (list: Pick<Message, 'id' | 'content'>[]) =>
      list.map(({ id, content }) => `${id} ${content}`)
    for (const app of apps) {
      const loading = loadAll(app)
      await pass(60_000)
      await loading
      expect(told(shown(app))).toEqual(told(stored()))
    }
  },
)
