import { beforeEach, expect, it, vi } from 'vitest'
import type { SocketHandlers } from '@/core/service/socket'
import { takePush } from './takePush'

const [FRONT, OTHER, STRANGER] = [1, 2, 3]

const phone = vi.hoisted(() => ({
  steps: [] as string[],
  inFront: false,
  /** The connection; none while it is lost. */
  line: undefined as string | undefined,
  /** What happens when the client sends. */
  onSend: () => {},
  handlers: {} as SocketHandlers,
}))
const note = vi.hoisted(() => (step: string) => async () => void phone.steps.push(step))

vi.mock('@/core/service/socket', () => ({
  getSocket: () => ({ id: phone.line }),
  endIfSilent: note('new line'),
  emit() {
    phone.onSend()
    return phone.line !== undefined
  },
  registerSocketHandlers: (handlers: SocketHandlers) => (phone.handlers = handlers),
}))
vi.mock('@/core/session/heldAccounts', () => ({
  loadAccounts: async () => {},
  accountIndex: () => ({ active: FRONT }),
  storedSession: (id: number) => (id === STRANGER ? null : {}),
}))
vi.mock('@/platform/device/foreground', () => ({
  foreground: { isActive: () => phone.inFront, listen: () => {} },
}))
vi.mock('@/platform/notices/callNotices', () => ({
  showIncomingCall: note('ring'),
  cancelIncomingCall: note('silence'),
}))
vi.mock('@/platform/notices/messageNotices', () => ({ showMessageNotification: note('message') }))
vi.mock('@/calls/ringing/ringing', () => ({ endRing() {} }))
vi.mock('./followRing', () => ({ followRing: async () => {} }))

const answer = () => void Promise.resolve().then(() => phone.handlers['call:state']?.({} as never))
const push = (type: string, account?: number) => takePush({ type, account, conversationId: 7 })

beforeEach(() => {
  vi.useFakeTimers()
  Object.assign(phone, { steps: [], inFront: false, line: 'a', onSend: answer })
})

it.each([false, true])(
  'leaves to the running app what comes for its account; in front: %s',
  async (inFront) => {
    phone.inFront = inFront
    for (const account of [FRONT, OTHER, STRANGER, undefined])
      for (const type of ['message', 'call']) void push(type, account)
    await vi.advanceTimersByTimeAsync(2000)
    expect(phone.steps).toEqual(['message', 'ring'])
  },
)

it.each([
  ['brings no answer', ['new line', 'ring'], () => {}],
  [
    'is made anew',
    ['ring'],
    () => {
      phone.line = 'b'
      answer()
    },
  ],
])('tells of what woke a phone whose connection %s', async (_name, steps, onSend) => {
  phone.onSend = onSend
  void push('call', FRONT)
  await vi.advanceTimersByTimeAsync(2000)
  expect(phone.steps).toEqual(steps)
})
