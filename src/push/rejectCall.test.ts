import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { rejectCall } from './rejectCall'

const [FRONT, OTHER] = [1, 2]

const app = vi.hoisted(() => ({ url: '', isConnected: true, sent: [] as unknown[] }))
vi.mock('@/core/service/serviceAddress', () => ({
  get SERVER_URL() {
    return app.url
  },
}))
vi.mock('@/core/service/socket', () => ({
  emit: (...event: unknown[]) => app.isConnected && app.sent.push(event) > 0,
  endIfSilent: () => false,
}))
vi.mock('@/core/session/heldAccounts', () => ({
  loadAccounts: async () => {},
  accountIndex: () => ({ active: FRONT }),
  storedSession: (id: number) => ({ token: `t${id}` }),
}))

const http = createServer()
const service = new Server(http)
const heard: unknown[] = []

beforeAll(async () => {
  service.on('connection', (socket) =>
    socket.onAny((...event) => heard.push([socket.handshake.auth.token, ...event])),
  )
  await new Promise<void>((done) => http.listen(0, '127.0.0.1', done))
  app.url = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
})
afterAll(() => service.close())

it('declines over a connection of its own where the app has none for that account, and closes it', async () => {
  const event = ['call:reject', { conversationId: 7 }]
  await rejectCall(7, FRONT)
  expect([app.sent, heard]).toEqual([[event], []])
  app.isConnected = false
  await rejectCall(7, 0)
  await rejectCall(7, OTHER)
  await vi.waitFor(() =>
    expect(heard).toEqual([
      ['t1', ...event],
      ['t2', ...event],
    ]),
  )
  await vi.waitFor(() => expect(service.engine.clientsCount).toBe(0))
})
