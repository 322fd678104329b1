import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { useChannels } from '@/messaging/channels/channelsStore'
import { later, signIn, signOut } from '@/messaging/testService'
import type { MuteEntry } from './mutedListRules'
import { unmute } from './unmute'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const entry = { kind: 'channel', id: 40, serverId: 4 } as MuteEntry

beforeEach(() => {
  signIn()
  const mutes = { mutedUntil: null, mutedChannels: { 40: 'forever', 41: 'forever' } }
  const server = { id: 4, name: 'S', ...mutes } as never as Server
  const channels = [{ id: 40, mutedUntil: 'forever' }] as Channel[]
  useChannels.setState({ servers: [server], details: { 4: { ...server, channels } as ServerDetail } })
})
afterEach(() => {
  signOut()
  vi.restoreAllMocks()
})

it('frees a channel wherever it is held', async () => {
  vi.spyOn(api, 'muteChannel').mockResolvedValue({} as never)
  await unmute(entry)
  const { servers, details } = useChannels.getState()
  expect(servers[0]?.mutedChannels).toEqual({ 41: 'forever' })
  expect(details[4]?.channels[0]?.mutedUntil).toBeNull()
})

it('changes nothing in another session', async () => {
  const reply = later<{ mutedUntil: null }>()
  vi.spyOn(api, 'muteChannel').mockReturnValue(reply.answer)
  const asked = unmute(entry).catch(() => {})
  signIn()
  const before = useChannels.getState()
  reply.resolve({ mutedUntil: null })
  await asked
  expect(useChannels.getState()).toBe(before)
})
