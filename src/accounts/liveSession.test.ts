import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/core/service/api'
import { getSocket } from '@/core/service/socket'
import { gateOf } from '@/core/session/accountGate'
import { getAuthToken } from '@/core/session/accountTokens'
import { t } from '@/i18n/text'
import { chat, eventually, online, signInAnew } from '@/messaging/testSession'
import { useToast } from '@/ui/toast/toast'
import { PASSWORD } from '../../service/seed/people'
import { service } from '../../service/testLive'
import { refreshMe } from './accountRecord'
import './sessionWatch'

// The session as a whole, against the real local service.

vi.mock('@/core/service/serviceAddress', async () => (await import('../../service/testLive')).serviceAddress)

beforeEach(signInAnew)
afterAll(() => chat().logout())

test('signs in, and shows the chats', async () => {
  await eventually(() => expect(chat().conversations.length).toBeGreaterThan(2))
  expect(chat().user?.username).toBe('sara')
})

test('a wrong password is told, and signs nobody out', async () => {
  const change = { currentPassword: 'wrong', newPassword: 'other2025' }
  await expect(api.updateProfile(change)).rejects.toMatchObject({ code: 'wrong_password' })
  expect(chat().status).toBe('signedIn')
  await chat().logout()
  await expect(chat().login('sara', 'wrong')).rejects.toMatchObject({ status: 401, code: null })
  expect(chat().status).toBe('signedOut')
})

test.each([
  ['closed by the service', () => service.control.closeSockets({ user: 'sara' })],
  ['cut off', () => service.control.cutSockets({ user: 'sara' })],
  [
    'refused for a while',
    () => {
      service.control.refuseHandshakes({ times: 1, message: 'busy' })
      service.control.cutSockets({ user: 'sara' })
    },
  ],
])('a connection comes back by itself: %s', async (_, trouble) => {
  const before = getSocket()?.id
  trouble()
  await eventually(() => expect(chat().socketConnected).toBe(false))
  await online()
  expect(getSocket()?.id).not.toBe(before)
})

test('a gate takes the connection down until it is lifted', async () => {
  service.control.setUser({ user: 'sara', fields: { needsContact: true } })
  await eventually(() => expect([gateOf(chat().user), getSocket()]).toEqual(['contact', null]))
  expect(chat().status).toBe('signedIn')
  service.control.setUser({ user: 'sara', fields: { needsContact: false } })
  await refreshMe()
  await online()
})

test('a new password renews the token, and the connection goes on with it', async () => {
  const before = getAuthToken()
  await api.updateProfile({ currentPassword: PASSWORD, newPassword: 'rainy2026' })
  expect(getAuthToken()).not.toBe(before)
  service.control.closeSockets({ user: 'sara' })
  await eventually(() => expect(chat().socketConnected).toBe(false))
  await online()
})

test('an ended session and a ban lead to the sign-in screen', async () => {
  service.control.endSessions({ user: 'sara' })
  await eventually(() => expect(chat().status).toBe('signedOut'))
  await chat().login('sara', PASSWORD)
  await online()
  service.control.ban({ user: 'sara' })
  await eventually(() => expect(chat().status).toBe('signedOut'))
  expect(useToast.getState().message).toBe(t('session.banned'))
})

test('nonsense from the service changes nothing', async () => {
  const before = chat().conversations
  for (const payload of [null, 7, {}, { conversationId: 'x' }, { message: {} }]) {
    for (const event of ['message:new', 'message:sent', 'typing:start', 'user:status', 'made:up'])
      service.control.send({ user: 'sara', event, payload })
  }
  service.control.addFault({ on: 'GET /chats', what: 'answer', status: 200, body: '<html></html>', times: 1 })
  await chat()
    .fetchConversations()
    .catch(() => {})
  expect(chat().conversations.map((row) => row.id)).toEqual(before.map((row) => row.id))
  expect(chat().socketConnected).toBe(true)
})
