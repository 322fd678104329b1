import { beforeEach, expect, it, vi } from 'vitest'
import { listenToNotices } from './noticeEvents'
import type { NoticeTouch } from './noticeTypes'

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
  },
}))

const notification = { id: 'ring-7', data: { conversationId: '7', account: '1' } }
const touch = { notification, pressAction: { id: 'answer' } }
const answer = { action: 'answer', conversationId: 7, account: 1 }

let taken: NoticeTouch[]

beforeEach(() => {
  vi.useFakeTimers()
  taken = []
})

async function begin(first: object | null): Promise<void> {
  phone.first = first
  listenToNotices(async (touched) => void taken.push(touched))
  await vi.advanceTimersByTimeAsync(0)
}

it('takes a touch that started the app once, though it is told of twice', async () => {
  await begin(touch)
  expect(taken).toEqual([answer])
  await phone.touch({ type: PRESS, detail: touch })
  expect(taken).toHaveLength(1)
  await phone.touch({ type: PRESS, detail: touch })
  expect(taken).toEqual([answer, answer])
})

it('takes touches also in an app that comes back with the notice of an earlier run', async () => {
  await begin({ notification })
  expect(taken).toEqual([])
  await phone.touch({ type: PRESS, detail: touch })
  expect(taken).toEqual([answer])
})
