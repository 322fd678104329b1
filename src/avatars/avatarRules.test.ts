import { expect, it } from 'vitest'
import { avatarMeasures, placeholderGradient, transparentOf } from './avatarRules'

it('measures a size that has no name', () => {
  expect(avatarMeasures(92)).toEqual({ diameter: 92, text: 28, dot: 25 })
  expect(avatarMeasures(20).dot).toBe(10)
})

it('gives a missing id, 0, 10 and 20 the first colours and 13 the fourth', () => {
  expect(new Set([null, undefined, 0, 10, 20].map(placeholderGradient)).size).toBe(1)
  expect(placeholderGradient(13)).toContain('#6f7dff')
})

it.each([
  ['#0b0C15', 'rgba(11,12,21,0)'],
  ['#fff', 'transparent'],
  ['rgba(1,2,3,1)', 'transparent'],
])('fades %s into %s', (color, clear) => {
  expect(transparentOf(color)).toBe(clear)
})
