import { expect, it } from 'vitest'
import { PlayoutClock } from './playoutClock'

it('plays frames that come unevenly without a gap', () => {
  const clock = new PlayoutClock()
  const times = [0, 0.035, 0.04, 0.075, 0.08].map((now) => clock.place(now) ?? 0)
  times.slice(1).forEach((time, index) => expect(time - (times[index] ?? 0)).toBeCloseTo(0.02))
})

it('waits longer after a gap, but never falls far behind', () => {
  const clock = new PlayoutClock()
  const first = clock.place(0) ?? 0
  const late = clock.place(0.15) ?? 0
  expect(late - 0.15).toBeGreaterThan(first)
  const burst = Array.from({ length: 50 }, () => clock.place(0.15))
  expect(burst.filter((time) => time !== null).length).toBeLessThan(10)
  expect(burst.at(-1)).toBeNull()
})
