import { beforeEach, expect, it, vi } from 'vitest'
import { takeLaunchAction } from './launchActions'
import { listenToNotices } from './noticeEvents'

const PRESS = 1

const phone = vi.hoisted(() => ({
  first: null as object | null,
  touch: (_event: object): Promise<void> => Promise.resolve(),
}))
vi.mock('react-native-notify-kit', () => ({
  EventType: { PRESS: 1, ACTION_PRESS: 2 },
  default: {
    getInitialNotification: async () => phone.first,
    onBackgroundEvent: (listener: typeof phone.touch) => (phone.touch = listener),
    onForegroundEvent() {},
    registerForegroundService() {},
  },
}))
vi.mock('./callNotices', () => ({ cancelIncomingCall: async () => {} }))
vi.mock('@/platform/sound/ringtone', () => ({ stopRingtone() {} }))

const notification = { id: 'incoming-call', data: { conversationId: '7', account: '1' } }
const touch = { notification, pressAction: { id: 'answer' } }
const answer = { action: 'answer', conversationId: 7, account: 1 }

beforeEach(() => {
  vi.useFakeTimers()
})

async function begin(first: object | null): Promise<void> {
  phone.first = first
  listenToNotices()
  await vi.advanceTimersByTimeAsync(0)
}

it('takes a touch that started the app once, though it is told of twice', async () => {
  await begin(touch)
  expect(takeLaunchAction()).toEqual(answer)
  await phone.touch({ type: PRESS, detail: touch })
  expect(takeLaunchAction()).toBeNull()
  await phone.touch({ type: PRESS, detail: touch })
  expect(takeLaunchAction()).toEqual(answer)
})

it('takes touches also in an app that comes back with the notice of an earlier run', async () => {
  await begin({ notification })
  expect(takeLaunchAction()).toBeNull()
  await phone.touch({ type: PRESS, detail: touch })
  expect(takeLaunchAction()).toEqual(answer)
})
