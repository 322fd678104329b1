import { beforeEach, expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import { cancelIncomingCall, showIncomingCall, showOngoingCall } from './callNotices.js'

interface Notification {
  title: string
  android: { channelId: string; asForegroundService?: boolean }
}

const phone = vi.hoisted(() => ({ steps: [] as string[], work: async () => {} }))
vi.mock('react-native-notify-kit', () => ({
  AndroidCategory: {},
  AndroidForegroundServiceType: {},
  AndroidImportance: {},
  AndroidVisibility: {},
  default: {
    createChannel: async ({ id }: { id: string }) => id,
    displayNotification: async ({ title, android }: Notification) =>
      void phone.steps.push(android.asForegroundService ? `service: ${title}` : title || android.channelId),
    registerForegroundService: (work: () => Promise<void>) => (phone.work = work),
    stopForegroundService: async () => void phone.steps.push('service ends'),
    cancelNotification: async () => void phone.steps.push('away'),
  },
}))

const notice = {
  ...{ conversationId: 7, account: 1, title: '', text: '', answerLabel: '', declineLabel: '' },
  ...{ channelName: 'Calls', ring: true, fullScreen: true, sound: true, vibrate: true },
}
const RINGS = 'calls-sound-buzz'
const WAITS = 'calls-quiet-still'

vi.useFakeTimers()

beforeEach(async () => {
  vi.advanceTimersByTime(5000)
  await cancelIncomingCall(7)
  phone.steps = []
})

it('shows a ring once, though a push and the app tell of it at once, and each later one', async () => {
  await showIncomingCall(notice)
  await showIncomingCall(notice)
  expect(phone.steps).toEqual([RINGS])
  void cancelIncomingCall(7)
  void showIncomingCall(notice)
  await vi.advanceTimersByTimeAsync(900)
  // The phone would silence it.
  expect(phone.steps).toEqual([RINGS, 'away'])
  await vi.advanceTimersByTimeAsync(200)
  expect(phone.steps).toEqual([RINGS, 'away', RINGS])
  vi.advanceTimersByTime(1000)
  await showIncomingCall(notice)
  expect(phone.steps).toHaveLength(4)
})

it('shows a ring that has come to wait behind another call in its quiet way', async () => {
  await showIncomingCall(notice)
  await showIncomingCall({ ...notice, ring: false, sound: false, vibrate: false })
  expect(phone.steps).toEqual([RINGS, WAITS])
})

const call = { title: 'Sara', text: '', hangupLabel: '', channelName: '' }

it('keeps its one service while a call takes the place of another', async () => {
  await showOngoingCall(null)
  await showOngoingCall(call)
  void showOngoingCall(null)
  await showOngoingCall({ ...call, title: 'Emma' })
  await showOngoingCall(null)
  expect(phone.steps).toEqual(['service: Sara', 'Emma', 'service ends'])
})

it('has work for its service until shortly after the call', async () => {
  const ended = vi.fn()
  await showOngoingCall(call)
  void phone.work().then(ended)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).not.toHaveBeenCalled()
  await showOngoingCall(null)
  await vi.advanceTimersByTimeAsync(6000)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ended).toHaveBeenCalled()
})
