import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { hearServiceTime, serviceNow } from './serviceTime'

const HOUR = 3_600_000
const start = Date.UTC(2027, 0, 2, 12)

/** How far this device's clock is ahead of the service's. */
let wrong = 0
const now = () => Date.now() - wrong

/** Asks the service, which looks at its clock when half of the time has passed. */
function ask(tookMs: number): void {
  const from = Date.now()
  vi.advanceTimersByTime(tookMs / 2)
  const told = Math.floor(now() / 1000) * 1000
  vi.advanceTimersByTime(tookMs / 2)
  hearServiceTime(told, from)
}

beforeEach(() => {
  vi.useFakeTimers({ now: start })
  wrong = 0
  ask(0)
})
afterEach(() => void vi.useRealTimers())

const error = () => Math.abs(serviceNow() - now())

it.each([HOUR, -HOUR, 400 * 24 * HOUR])('knows the time on a device whose clock is %i ms ahead', (ms) => {
  wrong = ms
  vi.setSystemTime(start + ms)
  ask(200)
  expect(error()).toBeLessThanOrEqual(1200)
})

it('is moved by no late answer, nor by one without a time', () => {
  for (const ms of [0, HOUR]) {
    wrong = ms
    vi.setSystemTime(start + ms)
    ask(100)
    const before = serviceNow() - Date.now()
    ask(25_000)
    hearServiceTime(NaN, Date.now())
    expect(serviceNow() - Date.now()).toBe(before)
  }
})

it('comes closer with every answer, and follows a clock that is put right', () => {
  wrong = HOUR
  vi.setSystemTime(start + HOUR)
  ask(30_000)
  const first = error()
  for (let round = 0; round < 20; round += 1) {
    vi.advanceTimersByTime(137)
    ask(40)
  }
  expect(error()).toBeLessThan(Math.min(first, 200))
  wrong = 0
  vi.setSystemTime(start + 60_000)
  ask(40)
  expect(error()).toBeLessThanOrEqual(1040)
})
