import { beforeEach, expect, it, vi } from 'vitest'
import type { Call } from '@/calls/callState'
import type { CallParticipant, User } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { jpegSize } from './jpegSize'

const [ME, SARA] = [1, 2]
const CALL = { scope: 'conv', id: 7 } as Call

const fakes = vi.hoisted(() => ({ sent: [] as unknown[][], handlers: {} as SocketHandlers }))
vi.mock('@/core/service/socket', () => ({
  getSocket: () => null,
  emit: (...event: unknown[]) => fakes.sent.push(event),
  registerSocketHandlers: (handlers: SocketHandlers) => (fakes.handlers = handlers),
}))

const { setCallUser, useCall } = await import('@/calls/callStore')
const { watchStream } = await import('./callVideo')
const { useVideoFrames } = await import('./videoFrames')
const { setAppOnScreen, showCallVideo } = await import('./videoShown')

/** The head of a JPEG of 640 × 480, behind a table that has to be skipped. */
const JPEG = [0xff, 0xd8, 0xff, 0xc4, 0, 4, 9, 9, 0xff, 0xc0, 0, 17, 8, 1, 0xe0, 2, 0x80, 0, 0]

const video = useVideoFrames.getState
const send = (more: object = {}, ack = vi.fn()) => {
  const sent = { conversationId: 7, senderId: SARA, frame: new Uint8Array(JPEG), screen: 0, ...more }
  fakes.handlers['call:video-frame']?.(sent as never, ack)
  return ack.mock.calls.length
}
const inCall = (...userIds: number[]) =>
  useCall.setState({ participants: userIds.map((userId) => ({ userId }) as CallParticipant) })

let release: () => void

beforeEach(() => {
  vi.useFakeTimers()
  useCall.setState({ call: null })
  setCallUser({ id: ME } as User)
  useCall.setState({ call: CALL })
  inCall(ME, SARA)
  release?.()
  release = showCallVideo()
  fakes.sent.length = 0
})

it('shows a frame with its size, and nothing after its sender has turned the camera off', () => {
  expect(send()).toBe(1)
  expect(video().frames[SARA]).toMatch(/^data:image\/jpeg;base64,\/9j/)
  expect(video().sizes[SARA]).toEqual({ w: 640, h: 480, screen: false })
  fakes.handlers['call:video-off']?.({ conversationId: 7, senderId: SARA })
  vi.advanceTimersByTime(1000)
  send()
  expect(video()).toMatchObject({ frames: {}, sizes: {} })
  vi.advanceTimersByTime(300)
  send()
  inCall(ME)
  expect(video().frames).toEqual({})
})

it.each([
  ['of another call', { conversationId: 8 }],
  ['of the user', { senderId: ME }],
  ['of a shared screen that nobody watches', { screen: 1 }],
  ['too short to be a picture', { frame: new Uint8Array(3) }],
  ['that is no picture', { frame: 'text' }],
])('answers but drops a frame %s', (_name, more) => {
  expect(send(more)).toBe(1)
  expect(video().frames).toEqual({})
})

it('takes no frames while nobody looks, and tells the service', () => {
  send()
  setAppOnScreen(false)
  expect(video().frames).toEqual({})
  expect(send()).toBe(0)
  setAppOnScreen(true)
  expect(fakes.sent).toEqual([
    ['video:caps', { ack: 1, off: 1 }],
    ['video:caps', {}],
    ['video:caps', { ack: 1 }],
  ])
})

it('watches a shared screen until it has been gone for a while', () => {
  watchStream(SARA)
  watchStream(SARA)
  send({ screen: 1 })
  expect(video().sizes[SARA]?.screen).toBe(true)
  fakes.handlers['call:video-off']?.({ conversationId: 7, senderId: SARA })
  vi.advanceTimersByTime(3000)
  send({ screen: 1 })
  vi.advanceTimersByTime(1000)
  expect(video().watched).toEqual([SARA])
  fakes.handlers['call:video-off']?.({ conversationId: 7, senderId: SARA })
  vi.advanceTimersByTime(4000)
  expect(video().watched).toEqual([])
  expect(fakes.sent).toEqual([
    ['video:watch', { scr: [SARA] }],
    ['video:watch', { scr: [] }],
  ])
})

it.each([
  ['that ends at once', JPEG.slice(0, 2)],
  ['cut in its size', JPEG.slice(0, 16)],
  ['whose picture begins without one', [0xff, 0xd8, 0xff, 0xda, 0, 4, 0, 0]],
  ['with a part of no length', [0xff, 0xd8, 0xff, 0xe0, 0, 0, 0, 0]],
])('finds no size in a JPEG %s', (_name, bytes) => {
  expect(jpegSize(new Uint8Array(bytes))).toBeNull()
})
