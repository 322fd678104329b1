import { beforeEach, expect, it, vi } from 'vitest'
import { create } from 'zustand'
import type { User } from '@/core/protocol'

const fakes = vi.hoisted(() => ({
  push: vi.fn(),
  answered: new Set<number>(),
  fromNotice: false,
  load: async () => {},
}))

vi.mock('expo-router', () => ({ router: { push: fakes.push } }))
vi.mock('@/push/pushLaunch', () => ({ openedFromNotification: () => fakes.fromNotice }))
vi.mock('@/messaging/people/contactsFile', () => ({
  readIntro: (id: number) => (fakes.answered.has(id) ? 'later' : null),
}))
vi.mock('@/messaging/chats/chatStore', () => ({ useChat: create(() => ({ status: 'booting', user: null })) }))
vi.mock('@/messaging/people/contactsStore', () => ({
  useContacts: create(() => ({ loaded: true, available: true, load: () => fakes.load() })),
}))

const { useChat } = (await import('@/messaging/chats/chatStore')) as unknown as {
  useChat: { setState(state: object): void }
}
const { markBootDone } = await import('@/core/bootGate')
const { watchContactsIntro } = await import('./contactsIntro')
watchContactsIntro()

const signIn = (id: number, more: Partial<User> = {}) =>
  useChat.setState({ status: 'signedIn', user: { id, ...more } as User })
const signOut = () => useChat.setState({ status: 'signedOut', user: null })

beforeEach(() => {
  vi.useFakeTimers()
  signOut()
  fakes.push.mockClear()
  fakes.answered.clear()
  fakes.fromNotice = false
})

it('waits for the splash, then a moment, and offers once', async () => {
  signIn(1)
  await vi.advanceTimersByTimeAsync(5000)
  expect(fakes.push).not.toHaveBeenCalled()
  markBootDone()
  await vi.advanceTimersByTimeAsync(1199)
  expect(fakes.push).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(fakes.push).toHaveBeenCalledExactlyOnceWith('/contacts-intro')
})

it('counts from the newest sign-in', async () => {
  signIn(1)
  await vi.advanceTimersByTimeAsync(1000)
  signOut()
  signIn(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect(fakes.push).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(fakes.push).toHaveBeenCalledOnce()
})

it('considers an account when its gate is lifted', async () => {
  signIn(1, { needsContact: true })
  await vi.advanceTimersByTimeAsync(5000)
  expect(fakes.push).not.toHaveBeenCalled()
  signIn(1)
  await vi.advanceTimersByTimeAsync(1200)
  expect(fakes.push).toHaveBeenCalledOnce()
})

it.each([
  ['it has answered before', () => fakes.answered.add(1)],
  ['a notice opened the app', () => (fakes.fromNotice = true)],
])('offers nothing when %s', async (_reason, set) => {
  set()
  signIn(1)
  await vi.advanceTimersByTimeAsync(5000)
  expect(fakes.push).not.toHaveBeenCalled()
})
