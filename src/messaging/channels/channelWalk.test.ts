import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SendChannelMessage } from '@/core/protocol'
import { api } from '@/core/service/api'
import { seeds } from '@/core/testChance'
import { outage } from '@/messaging/chats/testChat'
import { connect, disconnect, signIn, signOut, socket, tell } from '@/messaging/testService'
import { testTalk } from '@/messaging/testTalk'
import { useChannels } from './channelsStore'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

type Sent = (typeof socket.sent)[number]

const CHANNEL = 10

beforeEach(() => {
  vi.useFakeTimers()
  signIn()
})
afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/** As the walk through a chat, but messages come only while the channel is joined. */
it.each(seeds(process.env.WALKS))(
  'a channel is whole in the end, whatever happened: seed %i',
  async (seed) => {
    const talk = testTalk(seed, { conversationId: undefined, channelId: CHANNEL, reactions: undefined })
    const store = useChannels.getState()
    const settle = () => vi.advanceTimersByTimeAsync(0)
    let failures = 0
    let holding: Promise<void> | null = null
    const releases: (() => void)[] = []

    vi.spyOn(api, 'channelMessages').mockImplementation(async (_id, before = Infinity, limit = 50) => {
      const page = structuredClone(talk.stored.filter(({ id }) => id < before).slice(-limit))
      const fails = failures > 0
      failures = Math.max(0, failures - 1)
      await holding
      if (fails) throw outage()
      return page
    })
    vi.spyOn(api, 'sendChannelMessage').mockImplementation(
      async (_id, payload) => structuredClone(talk.take(payload)) as never,
    )

    let isJoined = false
    let noted = 0
    const open = new Set<Sent>()
    const noteSent = () => {
      for (const sent of socket.sent.slice(noted)) {
        if (sent.event === 'channel:message') open.add(sent)
        if (sent.event === 'channel:join') isJoined = true
        if (sent.event === 'channel:leave') isJoined = false
      }
      noted = socket.sent.length
    }
    function drop() {
      isJoined = false
      open.clear()
      disconnect()
    }
    function write(count: number) {
      for (let i = 0; i < count; i++) {
        const message = talk.store()
        const ids = { serverId: 1, channelId: CHANNEL, senderId: message.senderId, messageId: message.id }
        if (isJoined) tell('channel:message:new', structuredClone(message) as never)
        if (socket.connected) tell('channel:activity', ids)
      }
    }
    function edit() {
      const edited = talk.edit()
      if (!edited || !isJoined) return
      tell('channel:message:edited', { channelId: CHANNEL, messageId: edited.id, content: edited.content })
    }
    function take(sent: Sent | undefined, isAnswerLost = false) {
      if (!sent) return
      const message = talk.take(sent.payload as SendChannelMessage)
      if (isAnswerLost) return
      open.delete(sent)
      sent.ack?.({ ok: true, message: structuredClone(message) })
    }
    function hold() {
      let release = () => {}
      const mine = new Promise<void>((resolve) => (release = resolve))
      holding = mine
      releases.push(() => {
        if (holding === mine) holding = null
        release()
      })
    }

    const steps: (() => unknown)[] = [
      () => socket.connected || connect(),
      () => socket.connected || connect(),
      drop,
      () => write(1),
      () => write(2),
      () => write(talk.random() < 0.2 ? 60 : 1),
      edit,
      () => store.send(CHANNEL, { content: 'mine' }),
      () => take(talk.oneOf([...open])),
      () => take(talk.oneOf([...open]), true),
      () => store.openChannel(CHANNEL),
      () => store.openChannel(CHANNEL),
      () => store.closeChannel(CHANNEL),
      () => void store.loadOlder(CHANNEL).catch(() => {}),
      hold,
      () => releases.splice(talk.below(releases.length), 1)[0]?.(),
      () => void failures++,
      () => vi.advanceTimersByTimeAsync(talk.below(9000)),
    ]
    for (let step = 0; step < 80; step++) {
      await talk.oneOf(steps)?.()
      noteSent()
      if (talk.random() < 0.7) await settle()
      noteSent()
    }

    for (const release of releases) release()
    failures = 0
    await settle()
    drop()
    connect()
    store.openChannel(CHANNEL)
    noteSent()
    for (const sent of open) take(sent)
    await vi.advanceTimersByTimeAsync(10_000)
    while (useChannels.getState().hasOlder[CHANNEL]) await store.loadOlder(CHANNEL)
    expect(talk.asTold(useChannels.getState().messages[CHANNEL])).toEqual(talk.asTold(talk.stored))
  },
)
