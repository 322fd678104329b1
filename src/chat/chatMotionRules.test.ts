import { describe, expect, it } from 'vitest'
import {
  highlightDelay,
  meteringLevel,
  reactionIndexAt,
  reactionPopDelay,
  recordCancelDistance,
  recordClock,
  recordEndTip,
  recordGestureOn,
  recordLockReached,
  recordRelease,
  recordSlide,
  recordStripEndInset,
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

describe('holding to record', () => {
  it('cancels to the left', () => {
    expect([0, 200, 400, 411].map(recordCancelDistance)).toEqual([1, 70, 140, 140])
    expect([30, -70, -500].map((dx) => recordSlide(dx, 400))).toEqual([1, 0.5, 0])
    expect([recordRelease(true, 0), recordRelease(false, 0.449), recordRelease(false, 0.45)]).toEqual([
      'keep',
      'cancel',
      'send',
    ])
  })

  it('locks upwards, unless it slides', () => {
    expect([recordLockReached(0.69, -200), recordLockReached(0.7, -57), recordLockReached(1, -56)]).toEqual([
      false,
      true,
      false,
    ])
  })

  it('tells why a short note was not sent', () => {
    expect(recordEndTip({ send: true, ms: 999, handsFree: true })).toBe('tooShort')
    expect(recordEndTip({ send: true, ms: 999, handsFree: false })).toBe('tooShortHold')
    expect(recordEndTip({ send: true, ms: 1000, handsFree: false })).toBeNull()
    expect(recordEndTip({ send: false, ms: 0, handsFree: false })).toBeNull()
  })

  it('is off beside a text, but never in the middle of a recording', () => {
    const composer = { voice: true, recording: false, editing: false, hasText: true }
    expect(recordGestureOn(composer)).toBe(false)
    expect(recordGestureOn({ ...composer, recording: true })).toBe(true)
    expect(recordGestureOn({ ...composer, recording: true, voice: false })).toBe(false)
  })

  it('shows level and time', () => {
    expect([NaN, undefined, -160, -27.5, 0].map(meteringLevel)).toEqual([0, 0, 0, 0.5, 1])
    expect([-3, 7.9, 65, 3600].map(recordClock)).toEqual(['0:00', '0:07', '1:05', '60:00'])
    expect(recordStripEndInset(21)).toBe(42)
  })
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
