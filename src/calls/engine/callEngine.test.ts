import { beforeEach, expect, it, vi } from 'vitest'
import type { AppSocket } from '@/core/service/socket'
import { callSound } from '@/platform/sound/callSound'
import type { VoiceFrame } from '@/platform/sound/callSoundTypes'
import { tellSound } from '@/platform/sound/soundEvents'
import { useCallPrefs } from '../callPrefs'
import { CallEngine } from './callEngine'
import type { RelayScope } from './relayFormat'
import { setServerVadGate } from './vadGate'

type Listener = (...payload: unknown[]) => void

const [ME, OTHER, CALL] = [1, 2, 7]
vi.spyOn(callSound, 'start').mockResolvedValue({ codec: 'opus', speaker: true })
const pushOpus = vi.spyOn(callSound, 'pushOpus').mockReturnValue()
const pushSoundboard = vi.spyOn(callSound, 'pushSoundboard').mockReturnValue()

let sent: [event: string, ...payload: Record<string, unknown>[]][]
let heard: Map<string, Listener>
let socket: { connected: boolean }
let engine: CallEngine
let lines: boolean[]

async function begin(scope: RelayScope = 'conv', connected = true): Promise<void> {
  const line = {
    connected,
    io: {},
    emit: (...event: (typeof sent)[0]) => sent.push(event),
    on: (event: string, listener: Listener) => heard.set(event, listener),
    off: (event: string) => heard.delete(event),
  }
  socket = line
  const callbacks = { onLine: (isAway: boolean) => void lines.push(isAway) }
  const options = { seat: 's', lk: () => 0 as const }
  engine = new CallEngine(line as unknown as AppSocket, scope, CALL, ME, callbacks, options)
  await engine.start(true)
}

beforeEach(() => {
  vi.useFakeTimers()
  sent = []
  lines = []
  heard = new Map()
  setServerVadGate(true)
  vi.clearAllMocks()
  return () => engine.stop()
})

const speak = (more: Partial<VoiceFrame> = {}) =>
  tellSound('onFrame', { data: new Uint8Array(2), ts: 0, codec: 'opus', ...more })
const headers = () => sent.filter(([event]) => event === 'call:audio').map(([, header]) => header)
const pings = () => sent.filter(([event]) => event === 'call:ping').length

it('holds silence back unless the service wants it, but never sends raw silence', async () => {
  await begin()
  const silence = { voiced: false }
  speak(silence)
  speak({ ...silence, codec: 'pcm-i16' })
  expect([headers(), engine.stats.gated]).toEqual([[], 2])
  setServerVadGate(false)
  speak(silence)
  speak({ ...silence, codec: 'pcm-i16' })
  expect(headers()).toMatchObject([{ seq: 1, red: [2] }])
  expect(engine.stats.gated).toBe(3)
})

it('neither sends nor numbers what a muted user says, nor sends it once more later', async () => {
  await begin()
  speak()
  engine.setMuted(true)
  speak()
  engine.setMuted(false)
  speak()
  expect(headers().map((header) => [header?.seq, header?.red])).toEqual([
    [0, undefined],
    [1, undefined],
  ])
})

it('drops what is said without a line, and reports back as soon as there is one', async () => {
  await begin()
  socket.connected = false
  speak()
  vi.advanceTimersByTime(20_000)
  expect([engine.stats.txDropped, pings()]).toEqual([1, 1])
  socket.connected = true
  vi.advanceTimersByTime(1000)
  expect(pings()).toBe(2)
  heard.get('call:pong')?.({ t: Date.now() - 40 })
  vi.advanceTimersByTime(5000)
  expect(sent.at(-1)).toMatchObject(['call:ping', { rtt: 40, seat: 's', via: 'sio' }])
})

it('tells of a line on which nothing comes any more, and of one that is only slow or speaks again', async () => {
  await begin()
  const pong = () => heard.get('call:pong')?.({ t: Date.now() - 4000 })
  for (let ping = 0; ping < 5; ping += 1) {
    vi.advanceTimersByTime(4000)
    pong()
    vi.advanceTimersByTime(1000)
  }
  expect(lines).toEqual([])
  vi.advanceTimersByTime(30_000)
  expect(lines).toEqual([true])
  pong()
  pong()
  expect(lines).toEqual([true, false])
})

it('tells that the line is back though it began without one', async () => {
  await begin('conv', false)
  socket.connected = true
  vi.advanceTimersByTime(1000)
  expect(lines).toEqual([true, false])
})

it('plays the others, but no soundboard that the user has silenced', async () => {
  await begin()
  const frame = [{ senderId: OTHER, codec: 'opus', seq: 0, st: 1 }, new Uint8Array(2)] as const
  heard.get('call:audio')?.(...frame)
  heard.get('call:audio-sb')?.(...frame)
  useCallPrefs.getState().setSoundboardMuted(OTHER, true)
  heard.get('call:audio-sb')?.(...frame)
  expect(pushOpus).toHaveBeenCalledOnce()
  expect(pushSoundboard.mock.calls).toEqual([[OTHER, frame[1], true]])
  expect(engine.stats).toMatchObject({ received: 1, sbReceived: 1, sbMuted: 1 })
})

it('enters and leaves the room of a chat alone', async () => {
  await begin()
  engine.stop()
  await begin('channel')
  engine.stop()
  expect(sent.map(([event]) => event).filter((event) => event.endsWith('-room'))).toEqual([
    'call:join-room',
    'call:leave-room',
  ])
})
