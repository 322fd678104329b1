import { beforeEach, expect, it, vi } from 'vitest'
import { create } from 'zustand'
import { type CallStore, emptyCallState, type IncomingCall } from '@/calls/callState'

const fakes = vi.hoisted(() => ({
  isActive: true,
  listen: new Set<(active: boolean) => void>(),
  audio: {
    startRinging: vi.fn(),
    stopRinging: vi.fn(),
    showIncomingCall: vi.fn(),
    cancelIncomingCall: vi.fn(),
    releaseLockScreen: vi.fn(),
  },
  vibrator: { repeat: vi.fn(), cancel: vi.fn() },
}))
vi.mock('@/platform/calls/tavikAudio', () => ({ TavikAudio: fakes.audio }))
vi.mock('@/platform/device/vibrator', () => ({ vibrator: fakes.vibrator }))
vi.mock('@/platform/device/foreground', () => ({
  foreground: {
    isActive: () => fakes.isActive,
    listen(listener: (active: boolean) => void) {
      fakes.listen.add(listener)
      return () => fakes.listen.delete(listener)
    },
  },
}))

const { attachIncomingNotifier, expectRing, noteRealtimeConnected, setCallNavigator } =
  await import('./ringing')

const RING: IncomingCall = {
  conversationId: 7,
  callerId: 2,
  callerName: 'Sara',
  callerAvatar: null,
  isGroup: false,
  groupName: null,
  callType: 'audio',
}
const accept = vi.fn(async () => {
  store.setState({ incoming: null, phase: 'active', call: { scope: 'conv', id: 7 } as CallStore['call'] })
  return true
})
const store = create<CallStore>()(
  () => ({ ...emptyCallState, canAnswer: () => true, acceptIncoming: accept }) as unknown as CallStore,
)
attachIncomingNotifier(store)

function comeToFront(isActive: boolean): void {
  fakes.isActive = isActive
  for (const listener of [...fakes.listen]) listener(isActive)
}

beforeEach(async () => {
  vi.useFakeTimers()
  store.setState({ ...emptyCallState })
  comeToFront(true)
  await vi.runAllTimersAsync()
  vi.clearAllMocks()
})

it('rings with the ringtone, and buzzes softly when a call is going on', async () => {
  store.setState({ incoming: RING })
  await vi.runAllTimersAsync()
  expect(fakes.audio.startRinging).toHaveBeenCalledOnce()
  store.setState({ phase: 'active' })
  expect(fakes.audio.stopRinging).toHaveBeenCalledOnce()
  expect(fakes.vibrator.repeat).toHaveBeenCalledWith([0, 120, 160, 120, 2600])
})

it('makes no sound for a ring that ends in the same breath', async () => {
  store.setState({ incoming: RING })
  store.setState({ incoming: null })
  await vi.runAllTimersAsync()
  expect(fakes.audio.startRinging).not.toHaveBeenCalled()
  expect(fakes.audio.releaseLockScreen).toHaveBeenCalledWith(false)
})

it('takes the whole screen once for each ring', () => {
  comeToFront(false)
  store.setState({ incoming: RING })
  comeToFront(true)
  comeToFront(false)
  const shown = fakes.audio.showIncomingCall.mock.calls.map(([notice]) => notice.fullScreen)
  expect(shown).toEqual([true, false])
  expect(fakes.audio.cancelIncomingCall).toHaveBeenCalledOnce()
})

it('takes away what a push has shown as soon as the app itself rings on the screen', () => {
  store.setState({ incoming: RING })
  expect(fakes.audio.cancelIncomingCall).toHaveBeenCalledOnce()
})

it('answers the ring that a touched notice announced, without a sound, and opens the call', async () => {
  const open = vi.fn()
  setCallNavigator(open)
  expectRing(7, true, () => {})
  store.setState({ incoming: RING })
  await vi.runAllTimersAsync()
  expect(accept).toHaveBeenCalledOnce()
  expect(open).toHaveBeenCalledOnce()
  expect(fakes.audio.startRinging).not.toHaveBeenCalled()
})

it.each([
  ['the service could be heard for a while', true, 7000],
  ['it took too long to connect', false, 45_000],
])('gives up waiting for a ring when %s', async (_name, connected, ms) => {
  const over = vi.fn()
  noteRealtimeConnected(connected)
  expectRing(7, false, over)
  await vi.advanceTimersByTimeAsync(ms - 1)
  expect(over).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(over).toHaveBeenCalledOnce()
})
