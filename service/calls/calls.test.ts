/*
 * Plays whole calls between two users over test devices and checks what each device was sent.
 * Before each test the service is reset and three devices connect: one for omid and two for sara,
 * so that the tests can tell a user from a device. Events are emitted, settleAll lets all three
 * devices settle, and the payloads gathered so far are compared. Devices made inside a test are
 * not covered by settleAll and must be connected, settled and closed there.
 */
import { beforeEach, expect, it } from 'vitest'
import type { CallState, Conversation } from '@/core/protocol'
import { TestDevice } from '../testDevice'
import { service } from '../testLive'

let omid: TestDevice
let sara: TestDevice
let saraToo: TestDevice
/**
 * The private chat of omid and sara, looked up anew before each test. It is 0 if no such chat was
 * found.
 */
let conversationId: number

beforeEach(async () => {
  service.control.reset()
  omid = new TestDevice(service, 'omid')
  sara = new TestDevice(service, 'sara')
  saraToo = new TestDevice(service, 'sara')
  await settleAll('connect')
  const rows = (await omid.rest<Conversation[]>('GET /chats')).body
  conversationId = rows.find((row) => row.otherUser?.id === sara.id)?.id ?? 0
})

const settleAll = (step: 'connect' | 'settle' = 'settle') =>
  Promise.all([omid, sara, saraToo].map((device) => device[step]()))
const call = () => omid.emit('call:initiate', { conversationId, callType: 'audio', seat: 'omid', lk: 0 })
const answer = (device: TestDevice, seat: string) =>
  device.emit('call:accept', { conversationId, seat, lk: 0 })
/**
 * The newest state that this device was sent, not the one the service holds now, so settle before
 * reading it.
 */
const stateOf = (device: TestDevice) => device.payloads('call:state').at(-1) as CallState

it('rings on every device of the other, and stops once one has answered', async () => {
  call()
  await settleAll()
  // The caller's own device stays silent, while both of sara's ring.
  expect([omid, sara, saraToo].map((device) => device.payloads('call:incoming').length)).toEqual([0, 1, 1])
  expect(stateOf(omid)).toMatchObject({ active: true, participants: [{ userId: omid.id }] })
  answer(sara, 'sara')
  await settleAll()
  await settleAll()
  expect(omid.payloads('call:accepted')).toHaveLength(1)
  // Sara's second device learns this from call:state, since call:invites goes to the caller alone.
  expect(stateOf(saraToo).invites).toEqual([{ userId: sara.id, state: 'answered' }])
  // The order is fixed: seats are kept in the order of entering, and the caller enters first.
  expect(stateOf(omid).participants.map(({ userId }) => userId)).toEqual([omid.id, sara.id])
})

it('rings on a device that comes late, unless the call was answered meanwhile', async () => {
  call()
  await settleAll()
  const late = new TestDevice(service, 'sara')
  await late.connect()
  await late.settle()
  // The late device gets the same ring as the one that was there from the start, because the
  // invite is still 'ringing'.
  expect(late.payloads('call:incoming')).toEqual(sara.payloads('call:incoming'))
  late.close()
  answer(sara, 'sara')
  await sara.settle()
  const later = new TestDevice(service, 'sara')
  await later.connect()
  await later.settle()
  // Now the invite is 'answered', so a newly connected device of the same user hears nothing.
  expect(later.payloads('call:incoming')).toEqual([])
  later.close()
})

it('ends for both when one leaves, and writes one line for the start and one for the end', async () => {
  call()
  await omid.settle()
  answer(sara, 'sara')
  await sara.settle()
  // In a private chat one person leaving ends the call for both.
  sara.emit('call:end', { conversationId })
  await settleAll()
  await settleAll()
  expect(omid.payloads('call:ended')).toEqual([{ conversationId, reason: 'ended' }])
  const lines = omid.payloads('message:new').map((line) => JSON.parse((line as { content: string }).content))
  // The second line is 'call_ended' and not 'call_missed' because sara answered before she left.
  expect(lines.map(({ event }) => event)).toEqual(['call_started', 'call_ended'])
})

it('lets another device of the same user take over, and the same one come back', async () => {
  call()
  await omid.settle()
  answer(sara, 'one')
  await sara.settle()
  // A different seat name marks another device, so the first one is told that it was replaced.
  saraToo.emit('call:join', { scope: 'conv', id: conversationId, callType: 'audio', seat: 'two', lk: 0 })
  await settleAll()
  expect(sara.payloads('call:cancelled')).toEqual([{ conversationId, reason: 'replaced' }])
  // The same seat name again is a return, which must not cancel the device's own seat.
  saraToo.emit('call:join', { scope: 'conv', id: conversationId, callType: 'audio', seat: 'two', lk: 0 })
  await settleAll()
  expect(saraToo.payloads('call:cancelled')).toEqual([])
  // Seats are kept by user, so a change of device does not add a participant.
  expect(stateOf(omid).participants).toHaveLength(2)
})

it('passes sound on to those in the call alone, under the name of who made it', async () => {
  const sound = Buffer.from([1, 2, 3])
  const speak = (device: TestDevice) =>
    device.emit('call:audio', { conversationId, codec: 'opus', seq: 0, senderId: 999 }, sound)
  call()
  await omid.settle()
  // Sent before sara has answered, so it must not arrive.
  speak(sara)
  answer(sara, 'sara')
  await sara.settle()
  // Being in the call is not enough for sound: this event sets the flag that the seat wants to
  // hear.
  for (const device of [omid, sara]) device.emit('call:join-room', { conversationId })
  await settleAll()
  speak(sara)
  speak(saraToo)
  await settleAll()
  await settleAll()
  // Of three sounds just one arrives. The early one and the one from sara's unseated device are
  // dropped, and the false sender 999 is replaced by sara's id.
  expect(omid.payloads('call:audio')).toEqual([{ conversationId, codec: 'opus', seq: 0, senderId: sara.id }])
  expect([sara, saraToo].flatMap((device) => device.payloads('call:audio'))).toEqual([])
})

it('passes pictures on to the one in the call who looks, no faster than they are taken', async () => {
  const show = (device: TestDevice, screen = 0) =>
    device.ask('call:video-frame', { conversationId, frame: Buffer.from([1, 2, 3, 4]), screen })
  call()
  await omid.settle()
  answer(sara, 'sara')
  await sara.settle()
  // No device has sent video:caps yet, so this frame reaches nobody.
  await show(omid)
  for (const device of [sara, saraToo]) device.emit('video:caps', { ack: 1 })
  await settleAll()
  await show(omid, 1)
  await show(saraToo)
  // This device never says that it has taken one.
  for (let count = 0; count < 5; count += 1) await show(omid)
  await settleAll()
  // Five frames were sent and three arrived, as none was acknowledged. The frame with screen 1 is
  // not among them, and sara's second device gets nothing although it sent its caps, for it holds
  // no seat.
  expect(sara.payloads('call:video-frame')).toMatchObject(Array(3).fill({ senderId: omid.id, screen: 0 }))
  expect([omid, saraToo].flatMap((device) => device.payloads('call:video-frame'))).toEqual([])
})

it('takes the calls off LiveKit when somebody in one cannot reach it', async () => {
  call()
  answer(sara, 'sara')
  await settleAll()
  await service.control.holdCallsOn({ on: 'lk' })
  await settleAll()
  const { g } = omid.payloads('voice:node').at(-1) as { g: number }
  const report = { scope: 'conv', id: conversationId, node: 'node-1', g, why: 'lk-connect', seat: 'sara' }
  // Neither of these two reports may move the call: the first comes from a device without the
  // seat, though it names it, and the second carries an outdated g.
  saraToo.emit('voice:unreachable', report)
  sara.emit('voice:unreachable', { ...report, g: g - 1 })
  await settleAll()
  expect(omid.payloads('voice:node')).toHaveLength(1)
  sara.emit('voice:unreachable', report)
  await settleAll()
  await settleAll()
  // The seated device with the current g is heeded: the call moves to the relay and g goes up by
  // one.
  expect(omid.payloads('voice:node').at(-1)).toMatchObject({ kind: 'relay', g: g + 1 })
  await service.control.holdCallsOn({ on: 'lk' })
  sara.emit('call:join', { scope: 'conv', id: conversationId, callType: 'audio', seat: 'sara', lk: 0 })
  await settleAll()
  await settleAll()
  // Holding on 'lk' again and then the join with lk 0 raise g twice more, and the call is back on
  // the relay.
  expect(omid.payloads('voice:node').at(-1)).toMatchObject({ kind: 'relay', g: g + 3 })
})

it('refuses a call to somebody who takes none', async () => {
  service.control.setUser({ user: 'sara', fields: { callPrivacy: 'nobody' } })
  call()
  await settleAll()
  // The caller learns 'blocked', the same reason that a real block gives.
  expect(omid.payloads('call:rejected')).toEqual([{ conversationId, reason: 'blocked' }])
  expect(sara.payloads('call:incoming')).toEqual([])
})

it('lets those in a call nudge each other, a few times, and puts out who leaves the group', async () => {
  const rows = (await omid.rest<Conversation[]>('GET /chats')).body
  const group = rows.find((row) => row.type === 'group' && row.isOwner)?.id ?? 0
  const nudge = () => omid.ask('call:poke', { scope: 'conv', id: group, userId: sara.id, text: 'hey' })
  omid.emit('call:initiate', { conversationId: group, callType: 'audio', seat: 'omid', lk: 0 })
  // Omid is in the call, but sara is not yet. This refusal is not counted as a try, or the fifth
  // nudge below would already fail.
  expect(await nudge()).toMatchObject({ ok: false, error: 'not_in_call' })
  sara.emit('call:accept', { conversationId: group, seat: 'sara', lk: 0 })
  await sara.settle()
  const answers = []
  // Each nudge is awaited before the next, so the answers stand in the order of sending.
  for (let count = 0; count < 6; count += 1) answers.push((await nudge()).error ?? 'ok')
  expect(answers).toEqual(['ok', 'ok', 'ok', 'ok', 'ok', 'rate'])

  await sara.rest(`POST /chats/${group}/leave`)
  await settleAll()
  expect(sara.payloads('call:cancelled')).toEqual([{ conversationId: group, reason: 'left' }])
  // Unlike a private call, a group call goes on with one person left in it.
  expect(stateOf(omid).participants).toHaveLength(1)
})
