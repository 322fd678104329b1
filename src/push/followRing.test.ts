import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { followRing } from './followRing'

const ME = 1
const app = vi.hoisted(() => ({ url: '', silenced: [] as number[] }))
vi.mock('@/core/service/serviceAddress', () => ({
  get SERVER_URL() {
    return app.url
  },
}))
vi.mock('@/core/session/heldAccounts', () => ({ storedSession: () => ({ token: 't' }) }))
vi.mock('@/platform/notices/callNotices', () => ({
  cancelIncomingCall: async (id: number) => void app.silenced.push(id),
}))

const http = createServer()
const service = new Server(http)
let state = {}

beforeAll(async () => {
  service.on('connection', (socket) =>
    socket.on('call:queryParticipants', ({ conversationId }) =>
      socket.emit('call:state', { conversationId, participants: [], ...state }),
    ),
  )
  await new Promise<void>((done) => http.listen(0, '127.0.0.1', done))
  app.url = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
})
afterAll(() => service.close())

it('rings for as long as the caller does', async () => {
  state = { active: true, invites: [{ userId: ME, state: 'ringing' }] }
  const over = followRing(7, ME)
  await vi.waitFor(() => expect(service.sockets.sockets.size).toBe(1))
  service.emit('call:cancelled', { conversationId: 8 })
  service.emit('call:cancelled', { conversationId: 7 })
  await over
  state = { active: false, invites: [] }
  await followRing(9, ME)
  expect(app.silenced).toEqual([7, 9])
})
