import { expect, it } from 'vitest'
import { PlayoutClock } from './playoutClock'

it('plays frames that come unevenly without a gap', () => {
  const clock = new PlayoutClock()
  const times = [0, 0.035, 0.04, 0.075, 0.08].map((now) => clock.place(now, false) ?? 0)
  times.slice(1).forEach((time, index) => expect(time - (times[index] ?? 0)).toBeCloseTo(0.02))
})

it('waits longer after a gap, and loses no word of what then comes at once', () => {
  const clock = new PlayoutClock()
  const delay = clock.place(0, false) ?? 0
  const burst = Array.from({ length: 15 }, () => clock.place(0.3, false))
  expect((burst[0] ?? 0) - 0.3).toBeGreaterThan(delay)
  expect(burst).not.toContain(null)
})

it('catches up where nobody speaks, and never falls far behind', () => {
  const place = (isQuiet: boolean) => {
    const clock = new PlayoutClock()
    return Array.from({ length: 100 }, () => clock.place(0, isQuiet)).filter((time) => time !== null).length
  }
  expect(place(true)).toBeLessThan(10)
  expect(place(false)).toBeLessThan(40)
})
