import { expect, it } from 'vitest'
import { shouldDropUplink } from './relayFormat'
import { RelayReceiver, SoundboardReceiver } from './relayReceiver'
import { RelaySender } from './relaySender'

const [ME, OTHER, CALL] = [1, 2, 7]
const frame = (number: number) => new Uint8Array([number, number])
const numbers = (bytes: Uint8Array | undefined) => [...(bytes ?? [])].filter((_, index) => index % 2 === 0)

it('sends more of what came before with the first frame of a word, voiced or not', () => {
  const sender = new RelaySender('conv', CALL)
  for (let number = 0; number < 20; number += 1) expect(sender.opus(frame(number), 0, false)).toBeNull()
  expect(numbers(sender.opus(frame(20), 0)?.red)).toEqual([17, 18, 19])
  expect(numbers(sender.opus(frame(21), 0, true, true)?.red)).toEqual([19, 20])
  expect(sender.opus(frame(22), 0)?.meta).toMatchObject({ conversationId: CALL, seq: 22, red: [2, 2, 2] })
  sender.resetHistory()
  expect(sender.opus(frame(23), 0)).not.toHaveProperty('red')
})

const header = (seq: number, more: object = {}) => ({ senderId: OTHER, codec: 'opus', seq, ...more })
const join = (...list: number[]) => new Uint8Array(list.flatMap((number) => [number, number]))

it('plays lost frames in their place, and nothing twice', () => {
  const receiver = new RelayReceiver('conv', CALL, ME)
  const heard = (seq: number, ...before: number[]) =>
    receiver
      .accept(header(seq, { red: before.map(() => 2) }), frame(seq), join(...before))
      ?.frames.flatMap(numbers)
  expect(heard(7, 5, 6)).toEqual([7])
  expect(heard(10, 8, 9)).toEqual([8, 9, 10])
  expect(heard(12, 9, 10, 11)).toEqual([11, 12])
  receiver.forgetPeer(OTHER)
  expect(heard(20, 18, 19)).toEqual([20])
})

it.each([
  ['the own voice', { senderId: ME }],
  ['nobody', { senderId: undefined }],
  ['another call', { conversationId: 8 }],
])('drops frames of %s', (_name, more) => {
  expect(new RelayReceiver('conv', CALL, ME).accept(header(1, more), frame(1))).toBeNull()
})

it.each([
  ['no list', 'x'],
  ['lengths that are none', [-2, 1.5, 'x', 2]],
  ['lengths beyond the bytes', [2000, 2000]],
])('takes the frame alone when what came with it has %s', (_name, red) => {
  const receiver = new RelayReceiver('conv', CALL, ME)
  receiver.accept(header(1), frame(1))
  const batch = receiver.accept(header(9, { red }), frame(9), new Uint8Array(1))
  expect(batch?.frames.flatMap(numbers)).toEqual([9])
})

it('tells a repeated sound from one that begins anew', () => {
  const board = new SoundboardReceiver('conv', CALL, ME)
  const take = (st: number, seq: number) => board.accept(header(seq, { st }), frame(1))?.fresh ?? 'dropped'
  expect([take(5, 2000), take(5, 1500), take(5, 500), take(6, 500)]).toEqual([true, 'dropped', false, true])
  expect([take(0, 9), take(0, 9), take(0, 8)]).toEqual([true, 'dropped', false])
})

it('lets nothing pile up before a slow line', () => {
  expect([shouldDropUplink(8192, 3), shouldDropUplink(8193, 0), shouldDropUplink(0, 4)]).toEqual([
    false,
    true,
    true,
  ])
})
