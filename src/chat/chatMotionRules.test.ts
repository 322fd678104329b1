import { describe, expect, it } from 'vitest'
import {
  highlightDelay,
  reactionIndexAt,
  reactionPopDelay,
  scrollDownVisible,
  swipeReplyOffset,
  swipeReplyProgress,
  swipeReplyReached,
} from './chatMotionRules'

it('lets a bubble follow the finger, then resist', () => {
  expect([20, -56].map(swipeReplyOffset)).toEqual([0, -56])
  expect(swipeReplyOffset(-100)).toBeCloseTo(-70.14, 2)
  expect(swipeReplyOffset(-1e6)).toBeGreaterThan(-90)
  expect([-10, -25, -40].map(swipeReplyProgress)).toEqual([0, 0.5, 1])
  expect([-39.9, -40].map(swipeReplyReached)).toEqual([false, true])
})

describe('the reaction bar', () => {
  it('pops up from the finger outwards', () => {
    const delays = (pivot: number) => Array.from({ length: 8 }, (_, i) => reactionPopDelay(i, 8, pivot))
    expect(delays(0.15)).toEqual([18, 8, 33, 57, 83, 108, 133, 158])
    expect(delays(0.85)).toEqual([158, 133, 108, 83, 57, 32, 7, 18])
  })

  it.each([
    [180, 100, 7],
    [100, 72, 0],
    [100, 71, -1],
    [181, 100, -1],
  ])('has under %i, %i emoji %i', (x, y, index) => {
    expect(reactionIndexAt(x, y, 100, 100, 80, 40, 8)).toBe(index)
    expect(reactionIndexAt(x, y, 100, 100, 80, 40, 0)).toBe(-1)
  })
})

it('does not flicker the button to the newest message', () => {
  expect([scrollDownVisible(75, false), scrollDownVisible(75, true), scrollDownVisible(50, true)]).toEqual([
    false,
    true,
    false,
  ])
})

it('flashes a row only soon after the jump', () => {
  expect([-1, 0, 2500, 2501].map(highlightDelay)).toEqual([null, 350, 0, null])
})
