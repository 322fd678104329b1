import { expect, it, onTestFinished } from 'vitest'
import type { Channel, Server } from '@/core/protocol'
import { seeds } from '@/core/testChance'
import { createAccount } from '../accounts/newAccounts'
import type { Service } from '../base/service'
import { newCommunitySeat, serverDetailOf } from '../servers/communities'
import { addRoom, createCommunity } from '../servers/newCommunity'
import type { TestApp } from '../testApp'
import { pass, virtualApps } from './virtualApps'

const USERS = ['sara', 'omid', 'mina']
const STEPS = 80
const QUESTIONS = ['GET /servers/mine', 'GET /servers/:id', 'GET /channels/:id/messages']

function seedServers(service: Service): void {
  const [owner, ...others] = USERS.map((username) => createAccount(service, { user: { username } }))
  for (const name of ['one', 'two']) {
    const community = createCommunity(service, { name, ownerId: owner!.user.id })
    for (const { user } of others) community.members.set(user.id, newCommunitySeat(community))
    for (const room of ['a', 'b', 'c']) addRoom(service, community, room, 'text')
  }
}

const { service, control, line, apps, begin } = await virtualApps(USERS, seedServers)

it.each(seeds(process.env.WALKS))('badges tell in the end what is unread: seed %i', async (seed) => {
  const { below, oneOf } = await begin(seed)
  for (const { name, channels } of apps) {
    line(name).slowMs = oneOf([20, 300, 1500])
    void channels().loadServers()
  }
  const communities = [...service.world.communities.values()]
  const rooms = communities.flatMap((community) => community.rooms)
  const releases = new Map<TestApp, () => void>()
  onTestFinished(() => releases.forEach((release) => release()))

  const write = (app: TestApp) => app.channels().send(oneOf(rooms).id, { content: 'hello' })
  const open = (app: TestApp) => app.channels().openChannel(oneOf(rooms).id)
  const close = ({ channels }: TestApp) => channels().closeChannel(channels().activeChannelId ?? 0)
  /** The answer tells nothing that the store has not heard. */
  const ask = (asking: Promise<unknown>) => void asking.catch(() => {})

  const steps: ((app: TestApp) => unknown)[] = [
    write,
    write,
    (app) => app.channels().send(oneOf(rooms).id, { content: `@${oneOf(USERS)}` }),
    open,
    open,
    close,
    close,
    (app) => {
      const { id } = oneOf(communities)
      releases.get(app)?.()
      releases.set(app, app.channels().watchServer(id))
      ask(app.channels().loadServer(id))
    },
    (app) => releases.get(app)?.(),
    // Another device of the same person reads.
    ({ name }) => {
      const { id: channelId, messages } = oneOf(rooms)
      const messageId = messages.at(-1 - below(3))?.id
      if (messageId) control.act({ user: name, event: 'channel:read', payload: { channelId, messageId } })
    },
    (app) => ask(app.channels().markServerRead(oneOf(communities).id)),
    (app) => ask(app.channels().muteServer(oneOf(communities).id, oneOf([0, null]))),
    ({ id }) => {
      const room = oneOf(rooms)
      const { mutedRooms } = service.world.communities.get(room.serverId)!.members.get(id)!
      const mutedUntil = mutedRooms.get(room.id) ? null : 'forever'
      mutedRooms.set(room.id, mutedUntil)
      const change = { kind: 'channel', id: room.id, serverId: room.serverId, mutedUntil } as const
      service.live.tell([id], 'mute:changed', change)
    },
    ({ name }) => control.cutSockets({ user: name }),
    ({ name }) => control.freezeSockets({ user: name }),
    () => control.addFault({ on: oneOf(QUESTIONS), what: 'answer', status: 502, times: 1 }),
    () => control.addFault({ on: oneOf(QUESTIONS), what: 'delay', ms: 5000, times: 2 }),
    () => control.addFault({ on: 'channel:message', what: 'drop', times: 1 }),
  ]
  for (let step = 0; step < STEPS; step += 1) {
    oneOf(steps)(oneOf(apps))
    await pass(oneOf([0, 5, 100, 1000, 5000]))
  }

  control.liftFaults()
  apps.forEach(close)
  await pass(120_000)

  type Counts = Pick<Channel, 'id' | 'unreadCount' | 'mentionCount'>
  const counts = (list: Counts[]) =>
    list.map(({ id, unreadCount, mentionCount }) => [id, unreadCount, mentionCount])
  for (const { id: userId, channels, name } of apps) {
    const known = communities.map((community) => serverDetailOf(service, community, userId))
    const { servers, details } = channels()
    expect(counts(servers satisfies Server[]), name).toEqual(counts(known))
    for (const detail of known) {
      const held = details[detail.id]
      if (held) expect(counts(held.channels), name).toEqual(counts(detail.channels))
    }
  }
})
