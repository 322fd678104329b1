import { describe, expect, test } from 'vitest'
import {
  clamp,
  flingCloseMs,
  ringReleaseActs,
  ringSlideActs,
  rubberBand,
  sheetCloseMs,
  sheetShouldDismiss,
  staggerDelay,
  staggerProgress,
  staggerTotalMs,
  toastShouldDismiss,
} from './motionRules'

test('beyond its limit a rubber band never gets past limit and maximum', () => {
  expect(rubberBand(72, 72, 36)).toBe(72)
  expect(rubberBand(100, 72, 36)).toBeCloseTo(82.786, 3)
  expect(rubberBand(-100, 72, 36)).toBeCloseTo(-82.786, 3)
  expect(rubberBand(1000, 72, 36)).toBeCloseTo(105.628, 3)
})

test('an empty range clamps to its high end', () => expect(clamp(5, 10, 0)).toBe(0))

describe('releases', () => {
  test.each([
    { offset: 200, velocity: -300, closes: false },
    { offset: 100, velocity: -299, closes: true },
    { offset: 0, velocity: 1200, closes: true },
    { offset: 49, velocity: 1199, closes: false },
    { offset: 50, velocity: 0, closes: true },
  ])('a sheet $offset down at $velocity closes: $closes', ({ offset, velocity, closes }) => {
    expect(sheetShouldDismiss(offset, velocity)).toBe(closes)
  })

  test.each([
    { travel: -72, velocity: 0, acts: true },
    { travel: -71, velocity: -1100, acts: false },
    { travel: -71, velocity: -1101, acts: true },
  ])('a ring slide of $travel at $velocity acts: $acts', ({ travel, velocity, acts }) => {
    expect(ringSlideActs(travel, velocity)).toBe(acts)
  })

  test.each([
    { travel: 27.9, ms: 450, taps: true },
    { travel: 28, ms: 100, taps: false },
    { travel: 0, ms: 451, taps: false },
    { travel: 0, ms: -1, taps: false },
  ])('a press of $ms ms that moved $travel is a tap: $taps', ({ travel, ms, taps }) => {
    expect(ringReleaseActs(travel, ms)).toBe(taps)
  })

  test('a toast goes at 20 up or with an upward flick', () => {
    expect(toastShouldDismiss(-20, 0)).toBe(true)
    expect(toastShouldDismiss(0, -500)).toBe(true)
    expect(toastShouldDismiss(-19, -499)).toBe(false)
  })
})

test.each([
  [0, 400, 250],
  [80, 400, 200],
  [100, 400, 188],
  [200, 400, 150],
  [500, 400, 150],
  [30, 0, 250],
])('a card %i down of %i closes in %i ms', (offset, height, ms) => {
  expect(sheetCloseMs(offset, height)).toBe(ms)
})

test('a fling carries on at its speed, but never faster than the eye', () => {
  expect(flingCloseMs(200, 400, 2000)).toBe(120)
  expect(flingCloseMs(0, 400, 2000)).toBe(200)
  expect(flingCloseMs(80, 400, 0)).toBe(200)
  expect(flingCloseMs(80, 400, -200)).toBe(200)
})

test('items of a staggered entrance start one after the other, those beyond the cap together', () => {
  expect([-3, 0, 1, 8, 20].map((index) => staggerDelay(index))).toEqual([20, 20, 36, 148, 148])
  expect([0, 1, 9, 30].map((count) => staggerTotalMs(count))).toEqual([200, 200, 328, 328])
  expect([20, 110, 200, 900].map((elapsed) => staggerProgress(elapsed, 0))).toEqual([0, 0.5, 1, 1])
})
