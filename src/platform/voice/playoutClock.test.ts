import { expect, it } from 'vitest'
import { PlayoutClock } from './playoutClock'

it('plays frames that come unevenly without a gap', () => {
  const clock = new PlayoutClock()
  const times = [0, 0.035, 0.04, 0.075, 0.08].map((now) => clock.place(now, false) ?? 0)
  times.slice(1).forEach((time, index) => expect(time - (times[index] ?? 0)).toBeCloseTo(0.02))
})

it('loses no word of what a late line brings at once, and waits longer from then on', () => {
  const clock = new PlayoutClock()
  const delay = clock.place(0, false) ?? 0
  const burst = Array.from({ length: 15 }, () => clock.place(0.3, false))
  expect(burst).not.toContain(null)
  expect((clock.place(9, false) ?? 0) - 9).toBeGreaterThan(2 * delay)
})

it('takes the pauses between words for no fault of the line', () => {
  const clock = new PlayoutClock()
  const delay = clock.place(0, false) ?? 0
  for (let word = 0; word < 50; word += 1) {
    const begin = 1 + word * 1.2
    // The first frame of a word brings those before it.
    for (let frame = -3; frame < 50; frame += 1) clock.place(begin + Math.max(0, frame) * 0.02, frame < 0)
  }
  expect((clock.place(99, false) ?? 0) - 99).toBeCloseTo(delay)
})

it('catches up where nobody speaks, and never falls far behind', () => {
  const place = (isQuiet: boolean) => {
    const clock = new PlayoutClock()
    return Array.from({ length: 100 }, () => clock.place(0, isQuiet)).filter((time) => time !== null).length
  }
  expect(place(true)).toBeLessThan(10)
  expect(place(false)).toBeLessThan(40)
})
