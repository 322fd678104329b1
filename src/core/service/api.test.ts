import { beforeEach, expect, test, vi } from 'vitest'
import { api } from './api'
import { ApiError } from './apiError'

const send = vi.hoisted(() => vi.fn())
vi.mock('./restClient', () => ({ sendOp: send }))

beforeEach(() => send.mockReset().mockResolvedValue({}))

test.each<[string, () => Promise<unknown>, string]>([
  ['blanks are no search', () => api.discoverServers('   '), '/servers/discover'],
  [
    'a search cut inside an emoji',
    () => api.discoverServers(`${'a'.repeat(59)}🐈`),
    `/servers/discover?q=${'a'.repeat(59)}`,
  ],
  ['a typed invitation code', () => api.joinServer(' abc12x '), '/servers/join/ABC12X'],
  ['a page without bounds', () => api.messagesPage(4, { before: 0, after: 0 }), '/chats/4/messages?limit=50'],
  [
    'a peeked page',
    () => api.messagesPage(4, { limit: 100, after: 9, peek: true }),
    '/chats/4/messages?limit=100&after=9&peek=1',
  ],
  ['a name with signs', () => api.usernameAvailable('a&b?'), '/auth/username-available?u=a%26b%3F'],
  ['a kick', () => api.kickMember(1, 2), '/servers/1/members/2'],
  ['a ban', () => api.kickMember(1, 2, true), '/servers/1/members/2?ban=1'],
])('%s', async (_, ask, path) => {
  await ask().catch(() => {})
  expect(send.mock.calls[0]?.[1]).toBe(path)
})

test('only null lifts a time-out', async () => {
  await api.memberTimeout(1, 2, 0)
  await api.memberTimeout(1, 2, null)
  expect(send.mock.calls.map(([method, , body]) => [method, body])).toEqual([
    ['PUT', { seconds: 0 }],
    ['DELETE', undefined],
  ])
})

test('only a new password changes the token', async () => {
  await api.updateProfile({ displayName: 'a', bio: '' })
  await api.updateProfile({ newPassword: 'secret' })
  expect(send.mock.calls.map((call) => call[3])).toEqual([{ changesToken: false }, { changesToken: true }])
})

test('who leaves twice on a slow line has left', async () => {
  send.mockRejectedValueOnce(new ApiError('Group not found', 404))
  await api.leaveChat(1)
  send.mockRejectedValueOnce(new ApiError('HTTP 404', 404))
  await expect(api.leaveChat(1)).rejects.toMatchObject({ status: 404 })
})

test.each([null, 'text', { id: 1 }])('a list that is none fails: %j', async (reply) => {
  send.mockResolvedValue(reply)
  await expect(api.conversations()).rejects.toMatchObject({ status: 0 })
  await expect(api.channelMessages(1)).rejects.toMatchObject({ status: 0 })
  expect(await api.channelPins(1)).toEqual([])
})

test('lists and records of the wrong kind never reach a store', async () => {
  send.mockResolvedValue([{ id: 1 }, null, 'x'])
  expect(await api.conversations()).toEqual([{ id: 1 }])
  await expect(api.chatInfo(1)).rejects.toMatchObject({ status: 0 })
})
