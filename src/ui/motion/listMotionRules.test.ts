import { describe, expect, test } from 'vitest'
import {
  badgeChange,
  crossedNotch,
  panelTop,
  sameSpan,
  selectorTarget,
  stillKey,
  widthMove,
} from './listMotionRules'

test.each([
  [false, 3, true, 3, 'appear'],
  [true, 3, false, 4, 'hide'],
  [true, 3, true, 4, 'bump'],
  [true, NaN, true, NaN, 'none'],
  [true, 0, true, -0, 'bump'],
  [false, 3, false, 4, 'none'],
] as const)('a badge from %s %s to %s %s: %s', (wasVisible, old, visible, value, change) => {
  expect(badgeChange(wasVisible, old, visible, value)).toBe(change)
})

describe('tab indicator', () => {
  test('fills its tab or stands as a bar in its middle', () => {
    expect(selectorTarget({ x: 100, width: 60 }, 'center', 18)).toEqual({ x: 121, width: 18 })
    expect(selectorTarget({ x: 100, width: 60 }, 'fill', 18)).toEqual({ x: 100, width: 60 })
    expect(selectorTarget({ x: 100, width: 0 }, 'fill', 18)).toBeNull()
    expect(sameSpan(null, null)).toBe(false)
  })

  test.each([
    ['fill', true, 60.3, 60, 'keep'],
    ['fill', true, 61, 60, 'spring'],
    ['fill', true, 60, null, 'set'],
    ['center', true, 20, 18, 'set'],
    ['fill', false, 61, 60, 'set'],
  ] as const)('%s, animated %s, to %s after %s: %s', (mode, animated, width, last, move) => {
    expect(widthMove(mode, animated, width, last)).toBe(move)
  })

  test('a tab stays still until another one is chosen', () => {
    expect(stillKey('a', 'a')).toBe('a')
    expect(stillKey('a', 'b')).toBeNull()
  })
})

test.each([
  [9, 10, 10, true],
  [11, 10, 10, true],
  [10, 12, 10, false],
  [10, 9, 10, false],
  [9, 21, 10, true],
  [9, 21, 0, false],
  [0.2, 0.3, 0.1, true],
  [0, Infinity, 1, false],
])('from %f to %f in steps of %f passes a notch: %s', (previous, next, step, passes) => {
  expect(crossedNotch(previous, next, step)).toBe(passes)
})

test('a top panel starts below the status bar', () => {
  expect([24.4, undefined, -20].map((inset) => panelTop(inset))).toEqual([32, 8, 0])
})
