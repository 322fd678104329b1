import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useChat } from '@/messaging/chats/chatStore'
import './messageAlerts'
import { aConversation, aMessage } from '@/messaging/testRecords'
import { signIn, signOut, tell } from '@/messaging/testService'

const played = vi.hoisted(() => vi.fn())
vi.mock('@/platform/sound/cues', () => ({ playCue: played }))
vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  signIn()
})
afterEach(() => {
  signOut()
  vi.useRealTimers()
})

it('sounds for a message of a chat that is neither muted nor on screen', () => {
  useChat.setState({
    conversations: [aConversation({ id: 1, mutedUntil: 'forever' }), aConversation({ id: 2 })],
  })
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
