import { beforeEach, expect, test, vi } from 'vitest'
import type { User } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { newSession } from '@/core/session/sessionGuard'
import type { ChatState } from '@/messaging/chats/chatState'
import {
  contactsChanged,
  followRecord,
  passwordChanged,
  refreshMe,
  requireGate,
  usernameChanged,
} from './accountRecord'
import { recheckSession } from './sessionWatch'

const fakes = vi.hoisted(() => ({
  token: 'token' as string | null,
  handshakeToken: 'token',
  settled: Promise.resolve(),
  handlers: {} as SocketHandlers,
  onForeground: (() => {}) as (active: boolean) => void,
  me: vi.fn(),
  reconnectSocket: vi.fn(() => true),
  disconnectSocket: vi.fn(),
  updateStoredSession: vi.fn(async () => {}),
  actions: { applyUser: vi.fn(), goOnline: vi.fn(), logout: vi.fn(async () => {}) },
}))

vi.mock('@/messaging/chats/chatSession', () => ({ resetCallState: vi.fn() }))
vi.mock('@/messaging/chats/chatStore', async () => {
  const { create } = await import('zustand')
  return { useChat: create(() => ({ ...fakes.actions, status: 'signedOut', user: null })) }
})
vi.mock('@/platform/device/foreground', () => ({
  foreground: {
    isActive: () => true,
    listen: (listener: (active: boolean) => void) => void (fakes.onForeground = listener),
  },
  attention: { isActive: () => true, listen: () => {} },
}))
vi.mock('@/core/service/api', () => ({ api: { me: fakes.me } }))
vi.mock('@/core/session/accountTokens', () => ({ getAuthToken: () => fakes.token }))
vi.mock('@/core/session/tokenRenewals', () => ({ settleTokenChanges: () => fakes.settled }))
vi.mock('@/core/service/restClient', () => ({
  setUnauthorizedHandler: () => {},
  setAccountGateHandler: vi.fn(),
  setTokenRenewedHandler: vi.fn(),
}))
vi.mock('@/core/session/heldAccounts', () => ({
  storedSession: (id: number) => (id === 2 ? { token: 'held', user: held } : null),
  updateStoredSession: fakes.updateStoredSession,
}))
vi.mock('@/core/service/socket', () => ({
  getSocket: () => ({ connected: true }),
  handshakeToken: () => fakes.handshakeToken,
  disconnectSocket: fakes.disconnectSocket,
  reconnectSocket: fakes.reconnectSocket,
  registerSocketHandlers: (handlers: SocketHandlers) => void (fakes.handlers = handlers),
}))

const { useChat } = await import('@/messaging/chats/chatStore')
const user = { id: 1, username: 'sara', needsContact: false } as User
const held = { id: 2, username: 'omid', mustChangePassword: true } as User
const { applyUser, goOnline, logout } = fakes.actions

function enter(who: User | null): void {
  newSession()
  useChat.setState({ status: who ? 'signedIn' : 'signedOut', user: who } as Partial<ChatState>)
}

beforeEach(async () => {
  vi.useFakeTimers()
  vi.restoreAllMocks()
  fakes.token = fakes.handshakeToken = 'token'
  fakes.me.mockResolvedValue({ ...user })
  enter(null)
  enter(user)
  await vi.advanceTimersByTimeAsync(0)
  vi.clearAllMocks()
})

test('rechecks in quick succession wait longer each time', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(1)
  await vi.advanceTimersByTimeAsync(60_000)
  for (const wait of [1000, 2000, 4000, 1000]) {
    if (fakes.reconnectSocket.mock.calls.length === 3) await vi.advanceTimersByTimeAsync(60_000)
    const before = fakes.reconnectSocket.mock.calls.length
    fakes.handlers['session:revoked']?.()
    fakes.handlers.disconnect?.('io server disconnect')
    await vi.advanceTimersByTimeAsync(wait - 1)
    expect(fakes.reconnectSocket).toHaveBeenCalledTimes(before)
    await vi.advanceTimersByTimeAsync(1)
    expect(fakes.reconnectSocket).toHaveBeenCalledTimes(before + 1)
  }
})

test('a lost network is no reason to ask', async () => {
  fakes.handlers.disconnect?.('transport close')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(fakes.me).not.toHaveBeenCalled()
})

const refuse = (message: string) => fakes.handlers.connect_error?.(new Error(message))

test('a refused handshake signs out, unless its token was renewed meanwhile', async () => {
  let settle = () => {}
  fakes.settled = new Promise((done) => (settle = done))
  fakes.handshakeToken = 'old'
  refuse('توکن نامعتبر')
  fakes.token = 'new'
  fakes.handshakeToken = 'new'
  settle()
  await vi.advanceTimersByTimeAsync(0)
  expect(fakes.reconnectSocket).toHaveBeenCalledOnce()
  expect(logout).not.toHaveBeenCalled()
  refuse('توکن نامعتبر')
  await vi.advanceTimersByTimeAsync(0)
  expect(logout).toHaveBeenCalledExactlyOnceWith({ revoked: true })
})

test('a refusal of an account that is no longer in front signs nobody out', async () => {
  refuse('توکن نامعتبر')
  enter(null)
  enter({ ...user, id: 3 })
  await vi.advanceTimersByTimeAsync(0)
  expect(logout).not.toHaveBeenCalled()
})

test('a gate known already is only asked about', async () => {
  refuse('contact_required')
  expect(applyUser).toHaveBeenCalledExactlyOnceWith({ ...user, needsContact: true })
  await vi.advanceTimersByTimeAsync(0)
  enter({ ...user, needsContact: true })
  await vi.advanceTimersByTimeAsync(0)
  vi.clearAllMocks()
  requireGate('contact_required')
  expect(applyUser).not.toHaveBeenCalled()
  expect(fakes.me).toHaveBeenCalledOnce()
})

test('the connection goes with a gate and comes back after it', () => {
  useChat.setState({ user: { ...user, needsContact: true }, socketConnected: true })
  expect(fakes.disconnectSocket).toHaveBeenCalledOnce()
  expect(useChat.getState().socketConnected).toBe(false)
  useChat.setState({ user: { ...user, mustChangePassword: true } })
  expect(goOnline).not.toHaveBeenCalled()
  useChat.setState({ user })
  expect(goOnline).toHaveBeenCalledOnce()
})

test('coming back after a minute asks for news of the account', async () => {
  await refreshMe()
  vi.clearAllMocks()
  await vi.advanceTimersByTimeAsync(59_000)
  fakes.onForeground(true)
  expect(fakes.me).not.toHaveBeenCalled()
  // While a device sleeps only the wall clock goes on.
  vi.setSystemTime(Date.now() + 1000)
  fakes.onForeground(false)
  fakes.onForeground(true)
  expect(fakes.me).toHaveBeenCalledOnce()
})

test('an answer about the session before this one is dropped', async () => {
  let answer: (reply: User) => void = () => {}
  fakes.me.mockReturnValueOnce(new Promise((done) => (answer = done)))
  const late = refreshMe()
  enter(null)
  enter(user)
  vi.clearAllMocks()
  answer({ ...user, displayName: 'late' })
  await late
  await vi.advanceTimersByTimeAsync(0)
  expect(applyUser).not.toHaveBeenCalledWith(expect.objectContaining({ displayName: 'late' }))
})

test('what another window has changed shows, and outlasts an answer from before it', async () => {
  let answer: (reply: User) => void = () => {}
  fakes.me.mockReturnValueOnce(new Promise((done) => (answer = done)))
  const early = refreshMe()
  followRecord({ ...user, displayName: 'new' })
  expect(useChat.getState().user?.displayName).toBe('new')
  fakes.me.mockResolvedValueOnce({ ...user, displayName: 'new' })
  answer({ ...user, displayName: 'old' })
  await early
  expect(applyUser.mock.calls.map(([{ displayName }]) => displayName)).toEqual(['new'])
})

test('a recheck stops when its session has ended', async () => {
  const running = recheckSession()
  enter(null)
  await vi.advanceTimersByTimeAsync(30_000)
  await running
  expect([fakes.me.mock.calls.length, fakes.reconnectSocket.mock.calls.length]).toEqual([0, 0])
})

test('a new name comes by the socket, a ban ends the session', () => {
  fakes.handlers['account:username']?.({ username: '' })
  fakes.handlers['account:username']?.({ username: 'sara' })
  expect(applyUser).not.toHaveBeenCalled()
  fakes.handlers['account:username']?.({ username: 'sara2' })
  expect(applyUser).toHaveBeenCalledExactlyOnceWith({ ...user, username: 'sara2' })
  fakes.handlers['account:banned']?.()
  expect(logout).toHaveBeenCalledExactlyOnceWith()
})

test('answers reach the account that asked, in front or not', () => {
  passwordChanged({ displayName: 'Omid' }, 2)
  expect(fakes.updateStoredSession).toHaveBeenLastCalledWith(2, {
    user: { ...held, displayName: 'Omid', mustChangePassword: false },
  })
  usernameChanged({ user: { id: 2, username: 'omid2' }, token: 'next' }, 2)
  expect(fakes.updateStoredSession).toHaveBeenLastCalledWith(2, {
    token: 'next',
    user: { ...held, username: 'omid2' },
  })
  vi.clearAllMocks()
  usernameChanged({ user: { id: 9, username: 'other' } }, 2)
  contactsChanged({ phone: '0912' }, 9)
  expect(fakes.updateStoredSession).not.toHaveBeenCalled()
  contactsChanged({ phone: '0912' })
  expect(applyUser).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 1, phone: '0912' }))
})

test('a refresh begun before a new password does not ask for one again', async () => {
  let answer: (reply: User) => void = () => {}
  fakes.me.mockReturnValueOnce(new Promise((done) => (answer = done)))
  const early = refreshMe()
  passwordChanged({}, 1)
  vi.clearAllMocks()
  fakes.me.mockResolvedValueOnce({ ...user, displayName: 'after' })
  answer({ ...user, mustChangePassword: true })
  await early
  expect(applyUser).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ mustChangePassword: false, displayName: 'after' }),
  )
})
