import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pause } from '@/core/pause'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { seeds } from '@/core/testChance'
import { outage } from '@/messaging/chats/testChat'
import { aMessage } from '@/messaging/testRecords'
import { connect, disconnect, signIn, signOut, socket, tell } from '@/messaging/testService'
import { testTalk } from '@/messaging/testTalk'
import { useChannels } from './channelsStore'
import type { Counts } from './heldServerRules'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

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

/** Beside others who write and a second device that reads, over a bad line and with late answers. */
it.each(seeds(process.env.WALKS))('a badge tells in the end what is unread: seed %i', async (seed) => {
  const { below, oneOf, random } = testTalk(seed, {})
  vi.spyOn(Math, 'random').mockImplementation(random)
  const store = useChannels.getState()
  const written: { id: number; isMention: boolean }[] = []
  let readId = 0
  let failures = 0
  let isJoined = false
  let marks: number[] = []

  function counts(): Counts {
    const unread = written.filter(({ id }) => id > readId)
    return { unreadCount: unread.length, mentionCount: unread.filter(({ isMention }) => isMention).length }
  }
  /** The service looks some time after the question, and its answer takes time too. */
  async function answer<Answer>(look: () => Answer): Promise<Answer> {
    const fails = failures > 0
    failures = Math.max(0, failures - 1)
    await pause(below(300))
    const found = look()
    await pause(below(300))
    if (fails) throw outage()
    return found
  }
  const row = () => ({ id: 1, name: 'S', ...counts() }) as Server
  const detail = () => {
    const channel = { id: CHANNEL, type: 'text', ...counts() } as Channel
    return { ...row(), channels: [channel] } as ServerDetail
  }
  const message = (id: number) => aMessage({ id, conversationId: undefined, channelId: CHANNEL, senderId: 2 })
  vi.spyOn(api, 'myServers').mockImplementation(() => answer(() => [row()]))
  vi.spyOn(api, 'server').mockImplementation(() => answer(detail))
  vi.spyOn(api, 'channelMessages').mockImplementation(() =>
    answer(() => written.map(({ id }) => message(id))),
  )
  vi.spyOn(api, 'markServerRead').mockImplementation(() =>
    answer(() => {
      readId = written.length
      if (socket.connected) tell('server:read', { serverId: 1 })
    }),
  )

  function takeSent(): void {
    for (const { event, payload } of socket.sent.splice(0)) {
      if (event === 'channel:join') isJoined = true
      if (event === 'channel:leave') isJoined = false
      if (event === 'channel:read') marks.push((payload as { messageId: number }).messageId)
    }
  }
  function markRead(messageId: number): void {
    readId = Math.max(readId, messageId)
    if (socket.connected) tell('channel:read', { serverId: 1, channelId: CHANNEL, messageId })
  }
  const takeMarks = () => marks.splice(0).forEach(markRead)
  function write(isMention: boolean): void {
    const id = written.push({ id: written.length + 1, isMention })
    if (!socket.connected) return
    const ids = { serverId: 1, channelId: CHANNEL, senderId: 2, messageId: id }
    if (isJoined) tell('channel:message:new', message(id) as never)
    tell('channel:activity', ids)
    if (isMention) tell('mention:new', ids)
  }
  function drop(): void {
    isJoined = false
    marks = []
    disconnect()
  }

  const unwatch = store.watchServer(1)
  void store.loadServers()
  void store.loadServer(1, { quiet: true })
  const steps: (() => unknown)[] = [
    () => socket.connected || connect(),
    () => socket.connected || connect(),
    drop,
    () => write(false),
    () => write(false),
    () => write(true),
    () => store.openChannel(CHANNEL),
    () => store.closeChannel(CHANNEL),
    () => store.closeChannel(CHANNEL),
    takeMarks,
    () => markRead(written.length),
    () => void store.loadServers(),
    () => void store.markServerRead(1).catch(() => {}),
    () => socket.connected && tell('server:changed', { serverId: 1, what: 'channels' }),
    () => void failures++,
    () => vi.advanceTimersByTimeAsync(below(400)),
    () => vi.advanceTimersByTimeAsync(below(4000)),
  ]
  for (let step = 0; step < 60; step++) {
    await oneOf(steps)?.()
    takeSent()
    await vi.advanceTimersByTimeAsync(1)
  }

  failures = 0
  if (!socket.connected) connect()
  store.closeChannel(CHANNEL)
  for (let second = 0; second < 20; second++) {
    takeSent()
    takeMarks()
    await vi.advanceTimersByTimeAsync(1000)
  }
  unwatch()
  const { servers, details } = useChannels.getState()
  const badge = ({ unreadCount, mentionCount }: Counts) => [unreadCount > 0, mentionCount > 0]
  expect([servers[0]!, details[1]!.channels[0]!].map(badge)).toEqual([badge(counts()), badge(counts())])
})
