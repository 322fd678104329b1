import { expect, it } from 'vitest'
import { glideFor, seekHoldLeft } from './glideRules'

it.each([
  ['an ordinary report', 0.5, 0.504, true, 60, { ms: 250, linear: true }],
  ['a jump forward', 0.5, 0.52, true, 60, { ms: 160, linear: false }],
  ['a jump back', 0.5, 0.4, true, 60, { ms: 160, linear: false }],
  ['a move while paused', 0.5, 0.504, false, 60, { ms: 160, linear: false }],
  ['an unknown length', 0, 0.5, true, 0, { ms: 0, linear: true }],
  ['no number', NaN, 0.5, true, 60, { ms: 0, linear: true }],
] as const)('moves by %s', (_, from, to, playing, duration, plan) => {
  expect(glideFor(from, to, playing, duration)).toEqual(plan)
})

it.each([
  ['at least for a moment', 0.5, 100, 300],
  ['while the player is still far away', 0.1, 600, 400],
  ['until the player has caught up', 0.55, 600, 0],
  ['no longer than a second', 0.1, 1000, 0],
])('holds the place sought %s', (_, current, elapsed, left) => {
  expect(seekHoldLeft(0.5, current, elapsed, true, 10)).toBe(left)
})
