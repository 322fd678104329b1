/*
 * Plays voice channel scenes with three devices against one shared service: sitting down, losing
 * the line, being moved, timed out and removed. Joins are emitted as events, and what other
 * devices received is then compared. The tests build on each other: where reza sits at the end of
 * one is where the next one begins, so they need to run in this order.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import type { CallState, ChannelVoiceState, Server, ServerDetail } from '@/core/protocol'
import { TestDevice } from '../testDevice'
import { service } from '../testLive'

let omid: TestDevice
let reza: TestDevice
let sara: TestDevice
let studio: ServerDetail
let rooms: number[]

beforeAll(async () => {
  ;[omid, reza, sara] = ['omid', 'reza', 'sara'].map((name) => new TestDevice(service, name)) as [
    TestDevice,
    TestDevice,
    TestDevice,
  ]
  await Promise.all([omid, reza, sara].map((device) => device.connect()))
  const servers = (await omid.rest<Server[]>('GET /servers/mine')).body
  // The studio is the server omid owns, which gives him all permissions in the later tests.
  const id = servers.find((server) => server.ownerId === omid.id)?.id
  studio = (await omid.rest<ServerDetail>(`GET /servers/${id}`)).body
  rooms = studio.channels.filter(({ type }) => type === 'voice').map((channel) => channel.id)
})

/**
 * The seat text depends on the device name alone, so joining again after a lost line counts as the
 * same seat.
 */
const join = (device: TestDevice, channelId: number | undefined) =>
  device.emit('channel:call:join', {
    channelId,
    callType: 'audio',
    mv: 1,
    seat: `seat-${device.name}`,
    lk: 0,
  })

/** Where the others see a member sit, as the last events tell it. */
async function placesOf(device: TestDevice, watcher: TestDevice): Promise<number[]> {
  await Promise.all([device.settle(), watcher.settle()])
  await watcher.settle()
  const states = watcher.payloads('channel:voice:state') as ChannelVoiceState[]
  // The latest state of each room decides; a room the watcher has heard nothing about counts as
  // empty. The result follows the order of rooms.
  return rooms.filter((room) =>
    states
      .findLast(({ channelId }) => channelId === room)
      ?.participants.some(({ userId }) => userId === device.id),
  )
}

test('everybody sees who sits where; one who goes elsewhere leaves', async () => {
  const [cafe, focus] = rooms
  join(reza, cafe)
  expect(await placesOf(reza, sara)).toEqual([cafe])
  // No leave is emitted in between: enterVoice itself gives up the seat in the first room.
  join(reza, focus)
  expect(await placesOf(reza, sara)).toEqual([focus])
})

test('who loses the line keeps the seat, and the others see it', async () => {
  const [cafe] = rooms
  // Reads what reza received, since call:state goes to those seated in the room. That is why both
  // join the same one.
  const stateOfSara = () => {
    const state = reza.payloads('call:state').at(-1) as CallState
    return state.participants.find(({ userId }) => userId === sara.id)?.state
  }
  for (const device of [reza, sara]) join(device, cafe)
  await placesOf(sara, reza)
  expect(stateOfSara()).toBe('connected')
  sara.close()
  // The closed socket is noticed some time later, so the check is repeated until it holds.
  await vi.waitFor(() => expect(stateOfSara()).toBe('reconnecting'))
  await sara.connect()
  join(sara, cafe)
  await placesOf(sara, reza)
  expect(stateOfSara()).toBe('connected')
  // Sets the scene for the next test: sara sits nowhere and reza sits in the second room, from
  // which he is moved.
  sara.emit('channel:call:leave', { channelId: cafe })
  join(reza, rooms[1])
  await placesOf(reza, sara)
})

test('only who may move members moves one; the app of the moved one does the rest', async () => {
  const [cafe, focus] = rooms
  const move = { userId: reza.id, fromChannelId: focus, toChannelId: cafe }
  expect(await sara.ask('channel:call:move', move)).toMatchObject({ ok: false, error: 'no_permission' })
  expect(await omid.ask('channel:call:move', move)).toEqual({ ok: true })
  await reza.settle()
  // For a seat with a socket the server just sends this event; the joining is left to the app, so
  // no new place is expected here.
  expect(reza.payloads('channel:call:moved')).toMatchObject([{ fromChannelId: focus, toChannelId: cafe }])
})

test('a time-out ends the stay and bars the door', async () => {
  const timeout = `/servers/${studio.id}/members/${reza.id}/timeout`
  await omid.rest(`PUT ${timeout}`, { seconds: 60 })
  expect(await placesOf(reza, sara)).toEqual([])
  join(reza, rooms[0])
  await reza.settle()
  // A time-out cuts the rights down to VIEW_CHANNELS, so CONNECT is missing and the reason is
  // no_connect, not full.
  expect(reza.payloads('channel:call:refused')).toEqual([{ channelId: rooms[0], reason: 'no_connect' }])
  await omid.rest(`DELETE ${timeout}`)
  // Seats reza again, or the empty result in the next test would prove nothing.
  join(reza, rooms[0])
  expect(await placesOf(reza, sara)).toEqual([rooms[0]])
})

test('who is put out of the server sits nowhere in it', async () => {
  await omid.rest(`DELETE /servers/${studio.id}/members/${reza.id}`)
  expect(await placesOf(reza, sara)).toEqual([])
})
