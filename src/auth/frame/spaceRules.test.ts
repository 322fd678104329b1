import { expect, it } from 'vitest'
import { driftAt, spacePhase, spacePlace } from './spaceRules'

const bare = { top: 0, bottom: 0 }

it('drifts along a closed path without a jump', () => {
  const middle = driftAt(0.165)
  expect([middle.x, middle.y, middle.r].map((part) => part.toFixed(2))).toEqual(['5.00', '-8.00', '-0.50'])
  for (let p = -1; p < 2; p += 0.001) {
    const [a, b] = [driftAt(p), driftAt(p + 0.001)]
    expect(Math.hypot(a.x - b.x, a.y - b.y, a.r - b.r)).toBeLessThan(0.2)
  }
})

it('starts each object at another point', () => {
  expect([spacePhase(1, 11), spacePhase(5, 15), spacePhase(6, 12)]).toEqual([
    expect.closeTo(0.1545, 4),
    expect.closeTo(0.5667, 4),
    expect.closeTo(0.85, 4),
  ])
})

it('keeps clear of the language switch and the screen edges', () => {
  expect(spacePlace('tr', bare, true)).toEqual({ top: 72, right: '4%' })
  expect(spacePlace('tr', { ...bare, top: 24 }, false)).toEqual({ top: 54, right: '4%' })
  expect(spacePlace('bl', bare, true)).toEqual({ bottom: 14, left: '5%' })
  expect(spacePlace('br', bare, true)).toEqual({ bottom: 20, right: '5%' })
})
