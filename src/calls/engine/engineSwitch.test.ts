import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { AppSocket } from '@/core/service/socket'
import { callSound } from '@/platform/sound/callSound'
import type { CallEngine } from './callEngine'
import { EngineSwitch } from './engineSwitch'
import type { LkCallbacks, LkVoiceEngine, VoiceStart } from './engineTypes'

const LK = { kind: 'lk', token: 't', path: '/p', node: 'n' }

/** What happened, in order. */
let steps: string[]
let answers: unknown[]
let asks: number
let tellNode: (event: object) => void
let enter: { go: () => void; fail: () => void }
let rooms: LkCallbacks[]
let starts: VoiceStart[]
let flag: 0 | 1
let isClosed: boolean
/** Whose voices have sounded in the room. */
let inRoom: number[]
/** Who was last told to be missing. */
let missing: number[]
let engine: EngineSwitch

const audio = {
  setCapture: vi.spyOn(callSound, 'setCapture').mockResolvedValue(),
  start: vi.spyOn(callSound, 'start'),
  stop: vi.spyOn(callSound, 'stop').mockResolvedValue(),
}

const socket = {
  on: (_event: string, listener: typeof tellNode) => (tellNode = listener),
  off: vi.fn(),
  emit(_event: string, _payload: object, ack: (answer: unknown) => void) {
    asks += 1
    const answer = answers.shift()
    if (answer !== undefined) void Promise.resolve(answer).then(ack)
  },
} as unknown as AppSocket

function engineOf(name: string, start: VoiceStart) {
  starts.push(start)
  steps.push(`${name} made`)
  return {
    stats: { codec: 'opus' },
    stop: () => steps.push(`${name} stopped`),
    setMuted: (muted: boolean) => steps.push(`${name} muted ${muted}`),
    setDeafened: () => {},
    retire: () => {},
    rejoinRoom: () => {},
    heard: async () => (name === 'room' ? inRoom : []),
    yieldPeer: (userId: number) => steps.push(`${name} yields ${userId}`),
  }
}

beforeEach(async () => {
  vi.useFakeTimers()
  steps = []
  answers = []
  asks = 0
  rooms = []
  starts = []
  flag = 1
  isClosed = false
  inRoom = missing = []
  audio.start.mockResolvedValue({ codec: 'opus', speaker: true })
  engine = new EngineSwitch(
    { socket, scope: 'conv', id: 7, seat: 's' },
    { onKind: (kind) => steps.push(`on ${kind}`), onMissing: (userIds) => void (missing = userIds) },
    {
      lkFlag: () => flag,
      makeRelay: (_hooks, start) =>
        ({
          ...engineOf('relay', start),
          start: async () => ({ speaker: true }),
          takeOver: () => steps.push('relay takes over'),
        }) as unknown as CallEngine,
      makeLk({ node, g }, hooks, start) {
        rooms.push(hooks)
        const entering = new Promise<void>((resolve, reject) => {
          enter = { go: resolve, fail: () => reject(new Error('no')) }
        })
        const room = engineOf('room', start)
        return {
          ...room,
          stats: { node, g },
          pictures: {
            setCamera: async () => {},
            setScreenShare: async (on: boolean) => void steps.push(`share ${on}`),
          },
          get isOver() {
            return isClosed
          },
          start: () => entering,
          takeOver: () => steps.push('room takes over'),
          stop() {
            enter.fail()
            room.stop()
          },
        } as unknown as LkVoiceEngine
      },
    },
    { muted: true, deafened: false },
  )
})
afterEach(() => engine.stop())

const begin = () => engine.start(true)
const settle = () => vi.advanceTimersByTimeAsync(0)
const choose = (kind: string, g: number, more: object = {}) =>
  tellNode({ scope: 'conv', id: 7, g, kind, ...more })

it('asks once more when the service does not know yet, and keeps each voice on the relay until it sounds in the room', async () => {
  answers = [{ pending: true }, { ...LK, g: 1 }]
  await begin()
  await vi.advanceTimersByTimeAsync(1000)
  expect(steps).toEqual(['relay made', 'room made'])
  enter.go()
  await settle()
  expect(steps.slice(2)).toEqual(['room takes over', 'on lk'])
  await vi.advanceTimersByTimeAsync(3000)
  rooms[0]?.onMissing?.([2])
  expect(missing).toEqual([])
  inRoom = [2]
  await vi.advanceTimersByTimeAsync(250)
  expect(steps.slice(4)).toEqual([])
  await vi.advanceTimersByTimeAsync(250)
  expect(steps.slice(4)).toEqual(['relay yields 2'])
  await vi.advanceTimersByTimeAsync(7000)
  expect(steps.at(-1)).toBe('relay stopped')
  rooms[0]?.onMissing?.([3])
  expect(missing).toEqual([3])
  expect(starts.map(({ muted }) => muted)).toEqual([true, true])
})

it('asks no third time, and not at all without LiveKit', async () => {
  answers = [{ pending: true }, { error: 'not-in-call' }]
  await begin()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([asks, engine.kind]).toEqual([2, 'relay'])
})

it('stays where it is when the room cannot be entered', async () => {
  flag = 0
  await begin()
  expect(asks).toBe(0)
  answers = [{ ...LK, g: 1 }]
  choose('lk', 1)
  await settle()
  enter.fail()
  rooms[0]?.onFailed?.('lk-connect')
  await settle()
  expect([engine.kind, steps.includes('relay stopped')]).toEqual(['relay', false])
})

it.each([
  ['while the answer is awaited', async () => {}],
  [
    'while the room is entered',
    async () => {
      await vi.advanceTimersByTimeAsync(500)
    },
  ],
])('follows the others back to the relay %s', async (_name, wait) => {
  answers = [{ kind: 'relay' }]
  await begin()
  answers = [new Promise((resolve) => setTimeout(() => resolve({ ...LK, g: 2 }), 400))]
  choose('lk', 2)
  await wait()
  choose('relay', 3)
  await vi.advanceTimersByTimeAsync(1000)
  expect([engine.kind, steps.includes('on lk')]).toEqual(['relay', false])
})

it('goes back to the relay when the room is lost, still muted', async () => {
  answers = [{ ...LK, g: 4 }]
  await begin()
  expect(engine.kind).toBe('lk')
  for (const stale of [choose.bind(null, 'relay', 4), choose.bind(null, 'relay', 9, { id: 8 })]) stale()
  await settle()
  expect(engine.kind).toBe('lk')
  rooms[0]?.onFailed?.('lk-lost')
  await settle()
  expect(steps.slice(-4)).toEqual(['relay takes over', 'share false', 'relay muted true', 'on relay'])
  expect(audio.setCapture).toHaveBeenLastCalledWith(true)
})

it('takes the relay when no answer comes in time', async () => {
  const beginning = begin()
  await vi.advanceTimersByTimeAsync(3000)
  await beginning
  expect(engine.kind).toBe('relay')
})

it.each([
  ['follows the others into a room', { kind: 'relay' }, { ...LK, g: 2 }, ['room made']],
  ['follows the others to the relay', { ...LK, g: 1 }, { kind: 'relay' }, ['relay made', 'relay takes over']],
  ['stays in its room', { ...LK, g: 1 }, { ...LK, g: 1 }, []],
  ['stays in its room without an answer', { ...LK, g: 1 }, undefined, []],
])('%s after the line was away', async (_name, before, now, moved) => {
  answers = [before]
  await begin()
  steps = []
  answers = [now]
  engine.rejoinRoom()
  await vi.advanceTimersByTimeAsync(3000)
  expect(steps.slice(0, 2)).toEqual(moved)
})

it('enters the same room anew when it has closed with the line', async () => {
  answers = [{ ...LK, g: 1 }]
  await begin()
  steps = []
  answers = [{ error: 'not-in-call' }, { ...LK, g: 1 }]
  isClosed = true
  rooms[0]?.onSeatGone?.()
  engine.rejoinRoom()
  await settle()
  expect(steps).toEqual(['room stopped', 'room made', 'room takes over', 'on lk'])
})
