import { beforeEach, expect, it, vi } from 'vitest'
import { create } from 'zustand'
import { type CallStore, emptyCallState, type IncomingCall } from '@/calls/callState'

const fakes = vi.hoisted(() => ({
  isActive: true,
  listen: new Set<(active: boolean) => void>(),
  ringtone: { startRingtone: vi.fn(), stopRingtone: vi.fn() },
  notices: { showIncomingCall: vi.fn(), cancelIncomingCall: vi.fn() },
  vibrator: { repeat: vi.fn(), cancel: vi.fn() },
}))
vi.mock('@/platform/sound/ringtone', () => fakes.ringtone)
vi.mock('@/platform/notices/callNotices', () => fakes.notices)
vi.mock('@/platform/device/vibrator', () => ({ vibrator: fakes.vibrator }))
vi.mock('@/platform/device/foreground', () => {
  const foreground = {
    isActive: () => fakes.isActive,
    listen(listener: (active: boolean) => void) {
      fakes.listen.add(listener)
      return () => fakes.listen.delete(listener)
    },
  }
  return { foreground, attention: foreground }
})

const { attachIncomingNotifier, expectRing, noteRealtimeConnected, setCallNavigator, takeRingTouch } =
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
const accept = vi.fn<() => Promise<boolean>>()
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
  accept.mockImplementation(async () => {
    store.setState({ incoming: null, phase: 'active', call: { scope: 'conv', id: 7 } as CallStore['call'] })
    return true
  })
})

it('rings with the ringtone, and buzzes softly when a call is going on', async () => {
  store.setState({ incoming: RING })
  await vi.runAllTimersAsync()
  expect(fakes.ringtone.startRingtone).toHaveBeenCalledOnce()
  store.setState({ phase: 'active' })
  expect(fakes.ringtone.stopRingtone).toHaveBeenCalledOnce()
  expect(fakes.vibrator.repeat).toHaveBeenCalledWith([0, 120, 160, 120, 2600])
})

it('makes no sound for a ring that ends in the same breath', async () => {
  store.setState({ incoming: RING })
  store.setState({ incoming: null })
  await vi.runAllTimersAsync()
  expect(fakes.ringtone.startRingtone).not.toHaveBeenCalled()
})

it('takes the whole screen once for each ring', () => {
  comeToFront(false)
  store.setState({ incoming: RING })
  comeToFront(true)
  comeToFront(false)
  const shown = fakes.notices.showIncomingCall.mock.calls.map(([notice]) => notice.fullScreen)
  expect(shown).toEqual([true, false])
  expect(fakes.notices.cancelIncomingCall).toHaveBeenCalledOnce()
})

it('rings by its notice alone while the app is not in front, and by itself once it is', async () => {
  const { showIncomingCall, cancelIncomingCall } = fakes.notices
  comeToFront(false)
  store.setState({ incoming: RING })
  await vi.runAllTimersAsync()
  expect(showIncomingCall).toHaveBeenCalledWith(expect.objectContaining({ ring: true, sound: true }))
  expect(fakes.ringtone.startRingtone).not.toHaveBeenCalled()
  comeToFront(true)
  await vi.runAllTimersAsync()
  expect(cancelIncomingCall).toHaveBeenCalledExactlyOnceWith(RING.conversationId)
  expect(fakes.ringtone.startRingtone).toHaveBeenCalledOnce()
  store.setState({ incoming: null })
  expect(fakes.ringtone.stopRingtone).toHaveBeenCalledOnce()
})

it('falls silent once it is answered on its notice, and rings on when that fails', async () => {
  accept.mockResolvedValue(false)
  comeToFront(false)
  store.setState({ incoming: RING })
  expect(takeRingTouch({ action: 'answer', conversationId: 8, account: 0 })).toBe(false)
  expect(takeRingTouch({ action: 'answer', conversationId: 7, account: 0 })).toBe(true)
  expect(fakes.notices.cancelIncomingCall).toHaveBeenCalledOnce()
  comeToFront(true)
  expect(fakes.ringtone.startRingtone).not.toHaveBeenCalled()
  await vi.runAllTimersAsync()
  expect(accept).toHaveBeenCalledTimes(2)
  expect(fakes.ringtone.startRingtone).toHaveBeenCalledOnce()
})

it('takes away what a push has shown as soon as the app itself rings on the screen', () => {
  store.setState({ incoming: RING })
  expect(fakes.notices.cancelIncomingCall).toHaveBeenCalledOnce()
})

it('answers the ring that a touched notice announced, without a sound, and opens the call', async () => {
  const open = vi.fn()
  setCallNavigator(open)
  expectRing(7, true, () => {})
  store.setState({ incoming: RING })
  await vi.runAllTimersAsync()
  expect(accept).toHaveBeenCalledOnce()
  expect(open).toHaveBeenCalledOnce()
  expect(fakes.ringtone.startRingtone).not.toHaveBeenCalled()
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
