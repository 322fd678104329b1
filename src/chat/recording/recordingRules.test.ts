import { expect, it } from 'vitest'
import {
  meteringLevel,
  recordCancelDistance,
  recordClock,
  recordEndTip,
  recordGestureOn,
  recordLockReached,
  recordRelease,
  recordSlide,
  recordStripEndInset,
} from './recordingRules'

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
