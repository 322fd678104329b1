import { beforeEach, expect, it, vi } from 'vitest'
import { typingGuard } from './typingGuard'

const phone = vi.hoisted(() => ({
  isUp: false,
  show: (_height: number) => {},
  told: vi.fn(),
  struck: vi.fn(),
}))
vi.mock('@/platform/keyboard/softKeyboard', () => ({
  softKeyboard: {
    isShown: () => phone.isUp,
    listen(listener: typeof phone.show) {
      phone.show = listener
      return () => (phone.show = () => {})
    },
  },
}))
vi.mock('@/platform/sound/callSound', () => ({
  callSound: { setTypingGuard: phone.told, noteKeystroke: phone.struck },
}))

const KEYBOARD = 300
const told = () => phone.told.mock.calls.map(([active]) => active)

beforeEach(() => {
  vi.useFakeTimers()
  phone.isUp = false
  vi.clearAllMocks()
  return () => typingGuard.callEnded()
})

it('tells how a call begins, and at its end only what has to be taken back', () => {
  typingGuard.callStarted()
  typingGuard.callEnded()
  phone.isUp = true
  typingGuard.callStarted()
  typingGuard.callStarted()
  typingGuard.callEnded()
  typingGuard.callEnded()
  expect(told()).toEqual([false, true, false])
})

it('guards while a field is typed in, and no longer once its keyboard is hidden', () => {
  const [one, other] = [typingGuard.input(), typingGuard.input()]
  typingGuard.callStarted()
  one.focus()
  other.focus()
  one.blur()
  one.blur()
  expect(told()).toEqual([false, true])
  phone.show(KEYBOARD)
  phone.show(0)
  expect(told()).toEqual([false, true, false])
  phone.show(KEYBOARD)
  other.release()
  expect(told()).toEqual([false, true, false, true])
  phone.show(0)
  expect(told().at(-1)).toBe(false)
})

it('counts a field that had the focus before the call only once it is taken up anew', () => {
  const field = typingGuard.input()
  field.focus()
  typingGuard.callStarted()
  expect(told()).toEqual([false])
  field.blur()
  field.focus()
  expect(told()).toEqual([false, true])
  field.release()
})

it('tells of keystrokes in a call alone, four a second at most', () => {
  const field = typingGuard.input()
  field.keystroke()
  typingGuard.callStarted()
  for (let at = 0; at <= 600; at += 100) {
    field.keystroke()
    vi.advanceTimersByTime(100)
  }
  expect(phone.struck).toHaveBeenCalledTimes(3)
})
