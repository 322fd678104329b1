import { afterEach, beforeEach, expect, it, vi, type MockInstance } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { connect, disconnect, later, signIn, signOut, socket, tell } from '@/messaging/testService'
import { useChannels } from './channelsStore'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const row = { id: 1, name: 'S', unreadCount: 0, mentionCount: 0, mutedChannels: {} } as unknown as Server
const channel = { id: 10, type: 'text', unreadCount: 0, mentionCount: 0 } as Channel
const detail = (...channels: Channel[]) => ({ ...row, channels }) as unknown as ServerDetail
const message = (id: number) => aMessage({ id, conversationId: undefined, channelId: 10 })

const store = () => useChannels.getState()
const settle = () => vi.advanceTimersByTimeAsync(0)
const badge = () => {
  const { unreadCount, mentionCount } = store().details[1]?.channels[0] ?? channel
  return [unreadCount, mentionCount]
}
const marks = () => socket.told('channel:read').map((mark) => (mark as { messageId: number }).messageId)
const ids = (messageId: number) => ({ serverId: 1, channelId: 10, senderId: 2, messageId })

/** Somebody writes in the channel; in it, the message itself comes too. */
function write(messageId: number, { isMention = false } = {}): void {
  if (store().activeChannelId === 10) tell('channel:message:new', message(messageId) as never)
  tell('channel:activity', ids(messageId))
  if (isMention) tell('mention:new', ids(messageId))
}

let page: MockInstance<typeof api.channelMessages>

beforeEach(async () => {
  vi.useFakeTimers()
  page = vi.spyOn(api, 'channelMessages').mockResolvedValue([message(1)])
  vi.spyOn(api, 'myServers').mockResolvedValue([row])
  vi.spyOn(api, 'server').mockResolvedValue(detail(channel))
  signIn()
  connect()
  await store().loadServers()
  await store().loadServer(1)
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('keeps the badge of a channel that was left before its messages came', async () => {
  const late = later<Message[]>()
  page.mockReturnValue(late.answer)
  store().openChannel(10)
  write(2, { isMention: true })
  store().closeChannel(10)
  late.resolve([message(1), message(2)])
  await settle()
  expect(badge()).toEqual([1, 1])
  expect(marks()).toEqual([])
  store().openChannel(10)
  await settle()
  expect(badge()).toEqual([0, 0])
})

it('tells what was read when the channel is left, and lets nothing go that came after it', async () => {
  store().openChannel(10)
  await settle()
  write(2)
  store().closeChannel(10)
  expect(marks()).toEqual([1, 2])
  write(3, { isMention: true })
  tell('channel:read', ids(2))
  expect(badge()).toEqual([1, 1])
})

it('takes away what was read on another device, and leaves what came since', () => {
  for (const id of [2, 3, 4]) write(id, { isMention: id !== 3 })
  tell('channel:read', ids(3))
  expect(badge()).toEqual([1, 1])
  tell('channel:read', ids(2))
  expect(badge()).toEqual([1, 1])
  tell('channel:read', ids(4))
  expect(badge()).toEqual([0, 0])
})

it('asks how much is left where another device has read a part of what was missed here', async () => {
  const answer = vi.spyOn(api, 'server')
  answer.mockResolvedValue(detail({ ...channel, unreadCount: 5 }))
  await store().loadServer(1)
  await vi.advanceTimersByTimeAsync(10_000)
  answer.mockResolvedValue(detail({ ...channel, unreadCount: 2 }))
  tell('channel:read', ids(3))
  await vi.advanceTimersByTimeAsync(1000)
  expect(badge()).toEqual([2, 0])
})

it('tells again over a new connection what the service has not confirmed', async () => {
  store().openChannel(10)
  await settle()
  store().closeChannel(10)
  disconnect()
  connect()
  expect(marks()).toEqual([1, 1])
  tell('channel:read', ids(1))
  disconnect()
  connect()
  expect(marks()).toEqual([1, 1])
})

it('marks a server read without what is written before the answer', async () => {
  write(2)
  const done = later<void>()
  vi.spyOn(api, 'markServerRead').mockReturnValue(done.answer)
  const marking = store().markServerRead(1)
  tell('server:read', { serverId: 1 })
  expect(badge()).toEqual([0, 0])
  write(3, { isMention: true })
  const left = { unreadCount: 1, mentionCount: 1 }
  vi.spyOn(api, 'server').mockResolvedValue(detail({ ...channel, ...left }))
  vi.spyOn(api, 'myServers').mockResolvedValue([{ ...row, ...left }])
  done.resolve()
  await marking
  expect(badge()).toEqual([1, 1])
  await settle()
  expect(badge()).toEqual([1, 1])
  expect(store().servers[0]).toMatchObject(left)
})

it.each([
  ['has yet to hear of it', () => {}],
  ['heard of it after the question', () => tell('channel:read', ids(2))],
])('does not bring back what was read by the answer of a service that %s', async (_, hear) => {
  store().openChannel(10)
  await settle()
  write(2)
  store().closeChannel(10)
  const late = later<ServerDetail>()
  vi.spyOn(api, 'server').mockReturnValueOnce(late.answer)
  void store().loadServer(1)
  await vi.advanceTimersByTimeAsync(10)
  hear()
  late.resolve(detail({ ...channel, unreadCount: 1 }))
  await settle()
  expect(badge()).toEqual([0, 0])
})

it('does not bring back by a late answer what the service was told to have been read', async () => {
  store().openChannel(10)
  await settle()
  const late = later<ServerDetail>()
  const server = vi.spyOn(api, 'server').mockReturnValueOnce(late.answer)
  void store().loadServer(1)
  write(2)
  store().closeChannel(10)
  await vi.advanceTimersByTimeAsync(10)
  tell('channel:read', ids(2))
  late.resolve(detail({ ...channel, unreadCount: 1 }))
  await settle()
  expect(badge()).toEqual([0, 0])

  // It may as well have been written since.
  server.mockResolvedValue(detail({ ...channel, unreadCount: 1 }))
  await vi.advanceTimersByTimeAsync(1500)
  expect(badge()).toEqual([1, 0])
})
