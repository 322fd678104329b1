import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ServerDetail } from '@/core/protocol'
import { signIn, signOut, tell } from '@/messaging/testService'
import { useToast } from '@/ui/toast/toast'
import { useChannels } from './channelsStore'
import './timeouts'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2025, 0, 2, 12) })
  signIn()
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const detail = (timeoutUntil: string | null) => ({
  5: { id: 5, channels: [], timeoutUntil } as never as ServerDetail,
})

it('loads a server again a second after a time-out there ends', async () => {
  const loadServer = vi.fn(async () => null)
  useChannels.setState({ loadServer, details: detail('2025-01-02 12:10:00') })
  await vi.advanceTimersByTimeAsync(600_000)
  useChannels.setState({ details: { ...detail('2025-01-02 12:10:00') } })
  expect(loadServer).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(loadServer).toHaveBeenCalledTimes(1)

  useChannels.setState({ details: detail('2025-02-02 12:10:00') })
  expect(vi.getTimerCount()).toBe(0)
  useChannels.setState({ details: detail('2025-01-02 13:00:00') })
  expect(vi.getTimerCount()).toBe(1)
  signOut()
  expect(vi.getTimerCount()).toBe(0)
})

it('tells of a time-out as long as it runs, and else that it is lifted', () => {
  const event = { serverId: 5, by: { name: 'Sara' }, reason: 'spam' }
  tell('server:timeout', { ...event, until: '2025-01-02 13:00:00' })
  expect(useToast.getState()).toMatchObject({ icon: '⏳', duration: 6000 })
  expect(useToast.getState().message).toContain('\u2068Sara\u2069')
  expect(useToast.getState().message).toContain('\u2068spam\u2069')
  tell('server:timeout', { ...event, until: '2025-01-02 11:00:00' })
  expect(useToast.getState().icon).toBe('✅')
  tell('server:voice:mod', { deaf: false, mute: true, by: { name: '' } })
  expect(useToast.getState().icon).toBe('🔇')
})
