import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server, type Socket } from 'socket.io'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { bringToFront, holdToken } from '@/core/session/accountTokens'
import { askAgain } from './http'
import { retryDelayMs } from './retryDelay'
import {
  connectSocket,
  disconnectSocket,
  emit,
  endIfSilent,
  getSocket,
  handshakeToken,
  reconnectSocket,
  registerSocketHandlers,
  setSocketAway,
} from './socket'

/** A busy machine takes its time. */
const soon = <T>(check: () => T) => vi.waitFor(check, { timeout: 10_000 })

const address = vi.hoisted(() => ({ url: '' }))
vi.mock('./serviceAddress', () => ({
  get SERVER_URL() {
    return address.url
  },
}))
const clock = vi.hoisted(() => ({ now: 0 }))
vi.mock('@/platform/device/monotonic', () => ({ monotonicNow: () => clock.now }))
vi.mock('./retryDelay', { spy: true })
vi.mock('./http', { spy: true })

const http = createServer()
const service = new Server(http)
let refusal: string | null = null
let handshakes: Record<string, unknown>[] = []
const heard: [string, unknown][] = []

beforeAll(async () => {
  service.use((socket, next) => {
    handshakes.push(socket.handshake.auth)
    next(refusal ? new Error(refusal) : undefined)
  })
  service.on('connection', (socket) => socket.onAny((event, payload) => heard.push([event, payload])))
  await new Promise<void>((done) => http.listen(0, '127.0.0.1', done))
  address.url = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
})

afterAll(() => service.close())

beforeEach(() => {
  bringToFront(1)
  holdToken(1, 'a')
  refusal = null
  handshakes = []
  heard.length = 0
  vi.mocked(askAgain).mockClear()
  vi.mocked(retryDelayMs).mockReturnValue(5)
})

afterEach(async () => {
  disconnectSocket()
  setSocketAway(false)
  // Else a handshake that is still under way counts in the next test.
  await soon(() => expect(service.engine.clientsCount).toBe(0))
})

const connected = () => soon(() => expect(getSocket()?.connected).toBe(true))
const onlyClient = () => soon(() => [...service.sockets.sockets.values()].at(-1) as Socket)

test('nothing is sent or queued without a connection', async () => {
  expect(emit('push:away', { away: true })).toBe(false)
  connectSocket({})
  expect(emit('push:away', { away: true })).toBe(false)
  await connected()
  expect(emit('typing:start', { conversationId: 1 })).toBe(true)
  await soon(() => expect(heard).toEqual([['typing:start', { conversationId: 1 }]]))
})

test('the service hears of the background once per change', async () => {
  setSocketAway(true)
  connectSocket({})
  await connected()
  expect(handshakes).toMatchObject([{ token: 'a', away: true }])
  setSocketAway(true)
  setSocketAway(false)
  setSocketAway(false)
  emit('typing:stop', { conversationId: 1 })
  await soon(() => expect(heard).toHaveLength(2))
  expect(heard[0]).toEqual(['push:away', { away: false }])
})

test('whoever comes back to the app does not wait for the next try', { retry: 3 }, async () => {
  connectSocket({})
  await connected()
  setSocketAway(true)
  const [client] = service.sockets.sockets.values()
  client?.conn.close()
  await soon(() => expect(getSocket()?.connected).toBe(false))
  const since = performance.now()
  setSocketAway(false)
  await connected()
  // The client alone waits for a quarter of a second at least.
  expect(performance.now() - since).toBeLessThan(200)
  expect(handshakes).toMatchObject([{ away: false }, { away: false }])
})

test('what was asked over a lost line is asked again on the next one', async () => {
  connectSocket({})
  await connected()
  expect(askAgain).not.toHaveBeenCalled()
  ;(await onlyClient()).conn.close()
  await soon(() => expect(askAgain).toHaveBeenCalledOnce())
  expect(getSocket()?.connected).toBe(true)
})

test('a connection over which nothing comes makes room for the next one', async () => {
  const onRead = vi.fn()
  const onDisconnect = vi.fn()
  connectSocket({ 'conversation:read': onRead, disconnect: onDisconnect })
  await connected()
  clock.now += 10_000
  service.emit('conversation:read', { conversationId: 1 })
  await soon(() => expect(onRead).toHaveBeenCalledOnce())
  clock.now += 10_000
  endIfSilent(15_000)
  expect(onDisconnect).not.toHaveBeenCalled()
  clock.now += 5000
  endIfSilent(15_000)
  expect(onDisconnect).toHaveBeenCalledOnce()
  await connected()
})

test('a change during the handshake is told right after it', async () => {
  service.once('connection', () => setSocketAway(true))
  connectSocket({})
  await connected()
  await soon(() => expect(heard).toEqual([['push:away', { away: true }]]))
})

test('registered handlers serve every connection, a given map only its own', async () => {
  const own = vi.fn()
  const shared = vi.fn()
  const late = vi.fn()
  registerSocketHandlers({ 'conversation:read': shared })
  connectSocket({ 'conversation:read': own })
  await connected()
  registerSocketHandlers({ 'conversation:read': late })
  service.emit('conversation:read', { conversationId: 1 })
  await soon(() => expect(late).toHaveBeenCalledOnce())
  expect(own.mock.invocationCallOrder[0]).toBeLessThan(Number(shared.mock.invocationCallOrder[0]))
  connectSocket({})
  await connected()
  service.emit('conversation:read', { conversationId: 2 })
  await soon(() => expect(late).toHaveBeenCalledTimes(2))
  expect([own.mock.calls.length, shared.mock.calls.length]).toEqual([1, 2])
})

test('a payload of the wrong form reaches nobody', async () => {
  const onRead = vi.fn()
  const onSent = vi.fn()
  connectSocket({ 'conversation:read': onRead, 'message:sent': onSent })
  await connected()
  for (const payload of [null, undefined, 'x', [], {}, { conversationId: '7' }]) {
    service.emit('conversation:read', payload)
  }
  service.emit('message:sent', { tempId: 'a', message: { id: 1 } })
  service.emit('no:such:event', null)
  service.emit('conversation:read', { conversationId: 7 })
  await soon(() => expect(onRead).toHaveBeenCalledExactlyOnceWith({ conversationId: 7 }))
  expect(onSent).not.toHaveBeenCalled()
})

test('a passing refusal is retried, slower each time, and a success starts anew', async () => {
  refusal = 'busy'
  connectSocket({})
  await soon(() => expect(handshakes.length).toBeGreaterThan(7))
  refusal = null
  await connected()
  const waits = vi.mocked(retryDelayMs).mock.calls.map(([n]) => n)
  expect(waits.slice(0, 7)).toEqual([1, 2, 3, 4, 5, 6, 6])
  refusal = 'busy'
  vi.mocked(retryDelayMs).mockClear()
  ;(await onlyClient()).disconnect()
  await soon(() => expect(getSocket()?.connected).toBe(false))
  reconnectSocket()
  await soon(() => expect(retryDelayMs).toHaveBeenCalled())
  expect(retryDelayMs).toHaveBeenNthCalledWith(1, 1)
})

test('a refused session waits for a new token, and the refusal tells which one it was about', async () => {
  refusal = 'توکن نامعتبر'
  const refused = vi.fn()
  connectSocket({ connect_error: refused })
  await soon(() => expect(refused).toHaveBeenCalledOnce())
  await new Promise((done) => setTimeout(done, 40))
  expect(handshakes).toHaveLength(1)
  holdToken(1, 'new')
  expect(handshakeToken()).toBe('a')
  refusal = null
  expect(reconnectSocket()).toBe(true)
  await connected()
  expect(handshakes[1]).toMatchObject({ token: 'new' })
})

test('a dropped connection is silent', async () => {
  const onDisconnect = vi.fn()
  connectSocket({ disconnect: onDisconnect })
  await connected()
  disconnectSocket()
  await new Promise((done) => setTimeout(done, 20))
  expect(onDisconnect).not.toHaveBeenCalled()
  expect([getSocket(), handshakeToken(), reconnectSocket()]).toEqual([null, null, false])
})
