import { beforeEach, expect, it, vi } from 'vitest'
import { registerPushTask, setRealtimeConnected } from './pushTask'

const [FRONT, OTHER] = [1, 2]

const phone = vi.hoisted(() => ({
  steps: [] as string[],
  push: (_message: object): Promise<void> => Promise.resolve(),
  ringing: false,
}))
const note = vi.hoisted(() => (step: string) => () => void phone.steps.push(step))

vi.mock('react-native', () => ({
  AppRegistry: {
    registerHeadlessTask: (_name: string, task: () => typeof phone.push) => (phone.push = task()),
  },
}))
vi.mock('./callNotices', () => ({ showIncomingCall: note('call'), cancelIncomingCall: note('no call') }))
vi.mock('./messageNotices', () => ({ showMessageNotification: note('message') }))
vi.mock('@/platform/sound/ringtone', () => ({ startRingtone: note('ring'), stopRingtone: note('silence') }))
vi.mock('./noticeEvents', () => ({ isRinging: () => phone.ringing }))
vi.mock('./noticeWords', () => ({ noticeWords: () => ({ callFrom: () => '' }) }))
vi.mock('./noticeMemory', () => ({
  noticeMemory: () => ({ registered: [FRONT, OTHER], userId: FRONT, callSounds: true }),
}))
vi.mock('@/platform/voice/pageVoice', () => ({ isVoiceRunning: () => false }))

const push = (type: string, account: number) => phone.push({ data: { type, account, conversationId: 7 } })

beforeEach(() => {
  vi.useFakeTimers()
  setRealtimeConnected(false)
  phone.steps = []
  phone.ringing = false
})
registerPushTask()

it('leaves to the running app what comes for its account, and tells of the others', async () => {
  setRealtimeConnected(true)
  for (const account of [FRONT, OTHER]) for (const type of ['message', 'call']) void push(type, account)
  await vi.advanceTimersByTimeAsync(2000)
  expect(phone.steps).toEqual(['message', 'call', 'ring'])
})

it('tells of what woke a phone whose connection was lost while it slept', async () => {
  setRealtimeConnected(true)
  void push('message', FRONT)
  for (const isConnected of [false, true]) setRealtimeConnected(isConnected)
  await vi.advanceTimersByTimeAsync(2000)
  expect(phone.steps).toEqual(['message'])
})

it.each([
  ['ends a ring that the app hears nothing of', false, ['silence', 'no call']],
  ['leaves a ring to the app that takes it over', true, []],
])('%s', async (_name, ringing, steps) => {
  await push('call', FRONT)
  phone.steps = []
  setRealtimeConnected(true)
  phone.ringing = ringing
  await vi.advanceTimersByTimeAsync(3000)
  expect(phone.steps).toEqual(steps)
})
