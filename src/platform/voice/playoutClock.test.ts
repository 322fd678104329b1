import { beforeEach, expect, it } from 'vitest'
import { PlayoutClock } from './playoutClock'

let clock: PlayoutClock
beforeEach(() => void (clock = new PlayoutClock()))

/** How long after it came a frame begins to play. */
const wait = (now: number, isQuiet = false) => (clock.place(now, isQuiet)?.at ?? NaN) - now

it('plays frames that come unevenly without a gap', () => {
  const times = [0, 0.035, 0.04, 0.075, 0.08].map((now) => now + wait(now))
  times.slice(1).forEach((time, index) => expect(time - (times[index] ?? 0)).toBeCloseTo(0.02))
})

it('loses no word of what a late line brings at once, and waits longer from then on', () => {
  const delay = wait(5)
  const burst = Array.from({ length: 15 }, () => clock.place(5.3, false))
  expect(burst).not.toContain(null)
  expect(wait(9)).toBeGreaterThan(2 * delay)
})

it('skips what the start of a call has held up', () => {
  for (let frame = 0; frame < 25; frame += 1) clock.place(0.5, false)
  expect(wait(0.6)).toBeLessThan(0.15)
})

it('takes the pauses between words for no fault of the line', () => {
  const delay = wait(0)
  for (let word = 0; word < 50; word += 1) {
    const begin = 1 + word * 1.2
    // The first frame of a word brings those before it.
    for (let frame = -3; frame < 50; frame += 1) clock.place(begin + Math.max(0, frame) * 0.02, frame < 0)
  }
  expect(wait(99)).toBeCloseTo(delay)
})

it('does not put a word off by the silence before it', () => {
  const delay = wait(0)
  const word = [true, true, true, false].map((isQuiet) => wait(5, isQuiet))
  expect(word).toEqual([NaN, NaN, NaN, expect.closeTo(delay)])
})

it('catches up with a voice that never pauses, without a gap', () => {
  const usual = wait(5)
  for (let frame = 1; frame < 30; frame += 1) clock.place(5.6, false)
  let end = NaN
  const waits = Array.from({ length: 1500 }, (_, frame) => {
    const now = 5.62 + frame * 0.02
    const { at, rate } = clock.place(now, false) ?? { at: NaN, rate: NaN }
    if (frame) expect(at).toBeCloseTo(end)
    expect(rate).toBeLessThan(1.1)
    end = at + 0.02 / rate
    return at - now
  })
  expect(waits[0]).toBeGreaterThan(0.4)
  expect(waits[500]).toBeLessThan(0.3)
  expect(waits.at(-1)).toBeLessThan(usual + 0.025)
})

it('keeps the delay that an uneven line needs, and no longer', () => {
  let now = 0
  let end = Infinity
  /** Speaks for half a minute on a line that stops once a second; gives how often the voice is cut off. */
  const cuts = (stop: number) => {
    const begin = now
    let count = 0
    for (let frame = 0; frame < 1500; frame += 1) {
      now = Math.max(begin + frame * 0.02, begin + Math.floor(frame / 50) + stop)
      const { at, rate } = clock.place(now, false) ?? { at: NaN, rate: NaN }
      if (at > end + 0.001) count += 1
      end = at + 0.02 / rate
    }
    return count
  }
  expect(cuts(0.12)).toBeLessThan(5)
  expect(cuts(0)).toBe(0)
  expect(wait(now + 9)).toBeCloseTo(0.05)
})

it('catches up at once where nobody speaks, and never falls far behind', () => {
  const place = (isQuiet: boolean) => {
    clock = new PlayoutClock()
    clock.place(5, false)
    return Array.from({ length: 100 }, () => clock.place(5, isQuiet)).filter(Boolean).length
  }
  expect(place(true)).toBeLessThan(10)
  expect(place(false)).toBeLessThan(40)
})
