import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { aMessage } from '@/messaging/testRecords'
import { signIn, signOut, tell } from '@/messaging/testService'
import { useChannels } from './channelsStore'
import { canPinMessage, withoutPin } from './pinRules'
import { usePinRev } from './pins'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

beforeEach(() => signIn())
afterEach(signOut)

it('marks a pinned message and tells lists of pins to load again', () => {
  const list = [aMessage({ id: 1 }), aMessage({ id: 2 })]
  useChannels.setState({ messages: { 10: list } })
  const held = () => useChannels.getState().messages[10]
  tell('channel:pin', { channelId: 10, messageId: 2, pinned: true })
  expect(held()?.map(({ pinned }) => pinned)).toEqual([undefined, true])
  expect(held()?.[0]).toBe(list[0])
  const pinned = held()
  tell('channel:pin', { channelId: 10, messageId: 2, pinned: true })
  tell('channel:pin', { channelId: 11, messageId: 2, pinned: true })
  expect(held()).toBe(pinned)
  tell('channel:pin', { channelId: 10, messageId: 2, pinned: false })
  expect(held()?.[1]).toEqual(list[1])
  expect(usePinRev.getState().rev).toEqual({ 10: 3, 11: 1 })
  expect(withoutPin(list, 9)).toBe(list)
  signOut()
  expect(usePinRev.getState().rev).toEqual({})
})

it.each([
  [true, {}],
  [false, { id: -1, tempId: 'm-1' }],
  [false, { failed: true }],
  [false, { isDeleted: true }],
  [false, { type: 'system' as const }],
])('a message may be pinned: %s for %j', (may, more) => {
  expect(canPinMessage(aMessage({ id: 1, ...more }))).toBe(may)
})
