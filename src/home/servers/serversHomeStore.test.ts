import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { later } from '@/messaging/testService'
import { signIn, signOut, socket, tell } from '@/messaging/testService'
import { askForVoices, loadOverview, refreshOverview, useServersHome } from './serversHomeStore'

const asked = vi.hoisted(() => ({ overviews: [] as ReturnType<typeof later<unknown>>[] }))

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/core/service/api', async () => {
  const { later } = await import('@/messaging/testService')
  return {
    api: {
      serversOverview: () => {
        const request = later<unknown>()
        asked.overviews.push(request)
        return request.answer
      },
    },
  }
})

const overviewOf = (online: number) => ({ servers: { 7: { online, voice: [], connect: true } } })
const onlineNow = () => useServersHome.getState().overview?.[7]?.online

beforeEach(() => {
  asked.overviews = []
  signIn()
})
afterEach(signOut)

test('one request serves all who ask, until its answer is old', async () => {
  const waiting = [loadOverview(), refreshOverview(), refreshOverview(0)]
  expect(asked.overviews).toHaveLength(1)
  asked.overviews[0]?.resolve(overviewOf(3))
  await Promise.all(waiting)
  expect(onlineNow()).toBe(3)
  await refreshOverview()
  expect(asked.overviews).toHaveLength(1)

  const again = refreshOverview(0)
  asked.overviews[1]?.reject(new Error('offline'))
  await again
  expect([onlineNow(), useServersHome.getState().overviewFailed]).toEqual([3, true])
})

test('what an earlier user asked for neither shows nor holds up the next one', async () => {
  const old = loadOverview()
  signOut()
  signIn(2)
  const own = loadOverview()
  expect(asked.overviews).toHaveLength(2)
  asked.overviews[0]?.resolve(overviewOf(99))
  await old
  expect(onlineNow()).toBeUndefined()
  void loadOverview()
  expect(asked.overviews).toHaveLength(2)
  asked.overviews[1]?.resolve(overviewOf(1))
  await own
  expect(onlineNow()).toBe(1)
})

test('each server is asked for its voices once in a connection', () => {
  Object.assign(socket, { connected: true, id: 'a' })
  askForVoices([7, 8])
  askForVoices([7, 8, 9])
  Object.assign(socket, { id: 'b' })
  askForVoices([7])
  expect(socket.told('channel:voice:queryServer')).toEqual([7, 8, 9, 7].map((serverId) => ({ serverId })))
  tell('channel:voice:serverState', {
    serverId: 7,
    states: [
      { channelId: 70, serverId: 7, participants: [] },
      { channelId: 80, serverId: 8, participants: [] },
    ],
  })
  expect(useServersHome.getState().voiceServerOf).toEqual({ 70: 7, 80: 8 })
})
