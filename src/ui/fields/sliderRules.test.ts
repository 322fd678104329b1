import { expect, it } from 'vitest'
import { sliderValueAt } from './sliderRules'

it.each([
  ['the middle', 50, 100, -70, -20, 1, -45],
  ['beyond the left end', -9, 100, -70, -20, 1, -70],
  ['an end that no step reaches', 100, 100, 0, 10, 3, 9],
  ['an end within half a step', 100, 100, 0, 10, 4, 10],
  ['a fraction', 30, 100, 0, 1, 0.1, 0.3],
  ['no room', 5, 0, 0, 10, 1, 0],
])('finds the value at %s', (_place, offset, travel, min, max, step, value) => {
  expect(sliderValueAt(offset, travel, min, max, step)).toBe(value)
})
