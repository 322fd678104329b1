import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import type { MuteEntry } from './alertRules'
import { useChannels } from './channelsStore'
import { useChat } from './chatStore'
import './messageAlerts'
import { unmute } from './muting'
import { aConversation, aMessage } from './testRecords'
import { signIn, signOut, tell } from './testService'

const played = vi.hoisted(() => vi.fn())
const api = vi.hoisted(() => ({ muteChat: vi.fn(), muteServer: vi.fn(), muteChannel: vi.fn() }))
vi.mock('@/core/api', () => ({ api }))
vi.mock('@/platform/tavikAudio', () => ({ TavikAudio: { playCue: played } }))
vi.mock('@/core/socket', async () => (await import('./testService')).socketModule)
vi.mock('./chatStore', async () => ({ useChat: (await import('./testService')).useChat }))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  signIn()
  useChat.setState({
    conversations: [aConversation({ id: 1, mutedUntil: 'forever' }), aConversation({ id: 2 })],
  })
})
afterEach(() => {
  signOut()
  vi.useRealTimers()
})

const entry = (kind: MuteEntry['kind'], id: number, serverId: number | null = null) =>
  ({ kind, id, serverId }) as MuteEntry

it('takes over the mute that the service answers', async () => {
  const [, other] = useChat.getState().conversations
  api.muteChat.mockResolvedValue({ mutedUntil: '2030-01-01 00:00:00' })
  await unmute(entry('conv', 1))
  expect(useChat.getState().conversations[0]?.mutedUntil).toBe('2030-01-01 00:00:00')
  expect(useChat.getState().conversations[1]).toBe(other)

  const before = useChat.getState()
  tell('mute:changed', { kind: 'conv', id: 1, mutedUntil: '2030-01-01 00:00:00' })
  tell('mute:changed', { kind: 'conv', id: 9, mutedUntil: null })
  expect(useChat.getState()).toBe(before)
})

it('frees a channel wherever it is held', async () => {
  const server = {
    id: 4,
    name: 'S',
    mutedUntil: null,
    mutedChannels: { 40: 'forever', 41: 'forever' },
  } as never as Server
  const channels = [{ id: 40, mutedUntil: 'forever' }] as Channel[]
  useChannels.setState({ servers: [server], details: { 4: { ...server, channels } as ServerDetail } })
  api.muteChannel.mockResolvedValue({})
  await unmute(entry('channel', 40, 4))
  const { servers, details } = useChannels.getState()
  expect(servers[0]?.mutedChannels).toEqual({ 41: 'forever' })
  expect(details[4]?.channels[0]?.mutedUntil).toBeNull()
})

it('changes nothing in another session', async () => {
  let answer = (_: object) => {}
  api.muteChat.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const asked = unmute(entry('conv', 1))
  signIn()
  const before = useChat.getState()
  answer({ mutedUntil: null })
  await asked
  expect(useChat.getState()).toBe(before)
})

it('sounds for a message of a chat that is neither muted nor on screen', () => {
  const pops = (conversationId: number) => {
    vi.setSystemTime(Date.now() + 1000)
    played.mockClear()
    tell('message:new', aMessage({ id: 7, conversationId }))
    return played.mock.calls.length
  }
  expect([pops(1), pops(2)]).toEqual([0, 1])
  useChat.setState({ activeConversationId: 2 })
  expect(pops(2)).toBe(0)
})
