import { beforeEach, expect, it, vi } from 'vitest'
import { toast, toastTimeLeft, useToast } from './toast'

beforeEach(() => useToast.setState(useToast.getInitialState(), true))

it('counts the same text twice as two toasts and takes the icon of the newer one', () => {
  toast('Saved', '✅', 5000)
  toast('Saved')
  expect(useToast.getState()).toMatchObject({ message: 'Saved', icon: null, seq: 2, duration: 2600 })
})

it('keeps the number of the toast when it is hidden, so that its timer still knows it', () => {
  toast('Saved', '✅', 0)
  const shown = useToast.getState()
  shown.hide()
  expect(useToast.getState()).toEqual({ ...shown, message: null })
})

it.each([
  ['a fresh toast', 0, 2600],
  ['one that moved to another window', 1000, 1600],
  ['one that was held past its end', 9000, 400],
  ['a clock that was set back an hour', -3_600_000, 400],
])('leaves %s its time', (_, gone, left) => {
  vi.setSystemTime(1_700_000_000_000)
  toast('Saved')
  expect(toastTimeLeft(useToast.getState(), Date.now() + gone)).toBe(left)
  vi.useRealTimers()
})
