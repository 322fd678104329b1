import { beforeEach, expect, it, vi } from 'vitest'
import type { AppSocket } from '@/core/service/socket'
import { onCamera, tellCamera } from '@/platform/camera/cameraEvents'
import type { TavikVideoModule } from '@/platform/camera/tavikVideoTypes'
import { CameraUplink } from './cameraUplink'

type Answer = (error: Error | null, answer?: unknown, clock?: number) => void

/** How the service answers a frame, in ms; null for never. */
let answerMs: number | null
let queuedBytes: number
let sent: { event: string; at: number; width: number }[]
let running: string | null
let opening: Promise<void> | null

const emit = (event: string, payload: { frame?: ArrayBuffer }, answer?: Answer) => {
  const width = payload.frame ? new Uint16Array(payload.frame)[0] : 0
  sent.push({ event, at: Date.now(), width: width ?? 0 })
  if (answer && answerMs !== null) setTimeout(() => answer(null, true, Date.now()), answerMs)
  else if (answer) setTimeout(() => answer(new Error('timeout')), 4000)
}
let comeBack: () => void
const socket = {
  connected: true,
  emit,
  once: (_event: 'connect', listener: () => void) => (comeBack = listener),
  timeout: () => ({ emit }),
  io: {
    engine: {
      writeBuffer: [],
      transport: {
        ws: {
          get bufferedAmount() {
            return queuedBytes
          },
        },
      },
    },
  },
} as unknown as AppSocket

const camera: TavikVideoModule = {
  async start(facing) {
    await opening
    if (running) throw new Error('already open')
    running = facing
  },
  stop: () => void (running = null),
  setFacing: async (facing) => void (running = facing),
  requestFrame(id, maxWidth) {
    const data = new Uint8Array(new Uint16Array([maxWidth, 0]).buffer)
    setTimeout(() => tellCamera('onFrame', { id, width: maxWidth, height: maxWidth * 0.75, data }), 5)
  },
  addListener: onCamera,
}
const onLost = vi.fn()
const uplinks: CameraUplink[] = []
function newUplink(native = camera): CameraUplink {
  const uplink = new CameraUplink(native, () => socket, 'conv', 7, { onLost })
  uplinks.push(uplink)
  return uplink
}
const framesSince = (since: number) =>
  sent.filter(({ event, at }) => event === 'call:video-frame' && at > since)

beforeEach(() => {
  vi.useFakeTimers()
  answerMs = 20
  queuedBytes = 0
  sent = []
  running = opening = null
  onLost.mockClear()
  return () => uplinks.splice(0).forEach((uplink) => uplink.dispose())
})

it('sends finer pictures while the line is clean, smaller and fewer while it is full', async () => {
  const uplink = newUplink()
  await uplink.enable()
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent[0]?.width).toBe(480)
  expect(sent.length).toBeGreaterThanOrEqual(11)
  await vi.advanceTimersByTimeAsync(14_000)
  const before = Date.now()
  await vi.advanceTimersByTimeAsync(1000)
  expect(framesSince(before).length).toBeGreaterThanOrEqual(14)
  expect(sent.at(-1)?.width).toBe(640)

  answerMs = 900
  await vi.advanceTimersByTimeAsync(15_000)
  expect(sent.at(-1)?.width).toBe(320)
  const full = Date.now()
  await vi.advanceTimersByTimeAsync(3000)
  expect(framesSince(full).length).toBeLessThan(16)
})

it('judges by what waits in this device when the service no longer answers', async () => {
  const uplink = newUplink()
  await uplink.enable()
  await vi.advanceTimersByTimeAsync(2000)
  answerMs = null
  await vi.advanceTimersByTimeAsync(12_000)
  const silent = Date.now()
  await vi.advanceTimersByTimeAsync(2000)
  expect(framesSince(silent).length).toBeGreaterThan(5)
  queuedBytes = 1
  const full = Date.now()
  await vi.advanceTimersByTimeAsync(2000)
  expect(framesSince(full)).toEqual([])
})

it('opens the camera once for many wishes, and tells the others when it closes', async () => {
  let open = () => {}
  opening = new Promise((resolve) => (open = resolve))
  const uplink = newUplink()
  const wishes = Promise.all([uplink.enable(), uplink.enable(), uplink.setPaused(false)])
  open()
  await wishes
  expect(running).toBe('front')
  expect(await uplink.flip()).toBe('back')
  uplink.dispose()
  await vi.advanceTimersByTimeAsync(1)
  expect(running).toBeNull()
  expect(sent.at(-1)?.event).toBe('call:video-off')
})

it('tells of a camera that closed without a line once the line is back', async () => {
  const uplink = newUplink()
  await uplink.enable()
  const offs = () => sent.filter(({ event }) => event === 'call:video-off').length
  socket.connected = false
  uplink.disable()
  await vi.advanceTimersByTimeAsync(1)
  expect(offs()).toBe(0)
  socket.connected = true
  comeBack()
  expect(offs()).toBe(1)
})

it('tells the others and the user once of a camera that was taken away, and can open it again', async () => {
  const uplink = newUplink()
  await uplink.enable()
  for (let times = 0; times < 2; times += 1) tellCamera('onLost', {})
  expect([running, onLost.mock.calls.length]).toEqual([null, 1])
  expect(sent.at(-1)?.event).toBe('call:video-off')
  await uplink.enable()
  expect(running).toBe('front')
})

it('leaves the camera to the next call that has asked for it', async () => {
  let open = () => {}
  opening = new Promise((resolve) => (open = resolve))
  // A later start takes over from one that is under way.
  const shared: TavikVideoModule = {
    ...camera,
    async start(facing) {
      await opening
      running = facing
    },
  }
  const last = newUplink(shared)
  const closing = last.enable()
  last.dispose()
  const next = newUplink(shared)
  const enabling = next.enable()
  open()
  await Promise.all([closing, enabling])
  expect(running).toBe('front')
  next.dispose()
  await vi.advanceTimersByTimeAsync(1)
  expect(running).toBeNull()
})

it('closes a camera that opens after it was turned off', async () => {
  let open = () => {}
  opening = new Promise((resolve) => (open = resolve))
  const uplink = newUplink()
  const enabling = uplink.enable()
  uplink.dispose()
  open()
  await enabling
  expect(running).toBeNull()
})
