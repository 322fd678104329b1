import { beforeEach, expect, it, vi } from 'vitest'
import { clockClearTimeout, clockSetTimeout, runDueTimers } from './clockTimers'

beforeEach(() => {
  vi.useFakeTimers()
})

it('fires each timer once, by the clock or by a tick, in the order in which they are due', () => {
  const fired: string[] = []
  clockSetTimeout((name: string) => fired.push(name), 200, 'late')
  const second = clockSetTimeout(() => fired.push('cleared'), 100)
  clockSetTimeout(() => {
    fired.push('first')
    clockClearTimeout(second)
    clockSetTimeout(() => fired.push('new'), 0)
  }, 50)
  expect(runDueTimers(Date.now() + 100)).toBe(2)
  expect(fired).toEqual(['first'])
  vi.runAllTimers()
  expect(fired).toEqual(['first', 'new', 'late'])
})

it('goes on behind a timer that fails', () => {
  const after = vi.fn()
  clockSetTimeout(() => {
    throw new Error('broken')
  }, 10)
  clockSetTimeout(after, 10)
  runDueTimers(Date.now() + 10)
  expect(after).toHaveBeenCalledOnce()
  expect(() => vi.runAllTimers()).toThrow('broken')
})
