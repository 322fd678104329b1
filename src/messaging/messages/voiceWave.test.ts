import { describe, expect, it } from 'vitest'
import {
  barHeights,
  bubbleBarCount,
  decodeWaveform,
  encodeWaveform,
  isUnplayedVoice,
  levelFromDb,
  normalizeVoiceMeta,
  playedMarks,
  resamplePeaks,
  voicePayload,
  waveFromLevels,
} from './voiceWave'

const base64 = (...bytes: number[]) => Buffer.from(bytes).toString('base64')

describe('a waveform as text', () => {
  it.each([1, 2, 3, 100])('is the base64 of %i levels', (count) => {
    const levels = Array.from({ length: count }, (_, i) => (i * 7) % 32)
    expect(encodeWaveform(levels)).toBe(base64(...levels))
    expect(decodeWaveform(encodeWaveform(levels))).toEqual(levels)
    expect(decodeWaveform(encodeWaveform(levels).replace(/=/g, ''))).toEqual(levels)
  })

  it.each(['', 'AAAAA', 'A*AA', 'A'.repeat(201), base64(...Array<number>(129).fill(1)), 'AA==='])(
    'is none: %s',
    (text) => expect(decodeWaveform(text)).toBeNull(),
  )
})

it('makes the loudest moment reach the top, but not hiss', () => {
  expect(Math.max(...waveFromLevels([0.1, 0.2, 0.4]))).toBe(31)
  expect(new Set(waveFromLevels([0.03, 0.03]))).toEqual(new Set([16]))
  expect(new Set(waveFromLevels([0, 0]))).toEqual(new Set([0]))
})

it('stretches between neighbours and shrinks to peaks', () => {
  expect(resamplePeaks([0, 1, 0], 5)).toEqual([0, 0.5, 1, 0.5, 0])
  expect(resamplePeaks([1, 9, 2, 3, 8, 1, 0, 0, 5, 6], 5)).toEqual([9, 3, 8, 0, 6])
  expect(resamplePeaks([], 3)).toEqual([0, 0, 0])
})

it.each([
  [0, 1],
  [-20, 0.1],
  [6, 1],
  [-Infinity, 0],
  [undefined, 0],
])('reads %s dB', (db, level) => expect(levelFromDb(db)).toBeCloseTo(level))

it('sends no waveform of a recorder that gave no readings', () => {
  expect(voicePayload(1234, [])).toEqual({ duration: 1.234 })
  expect(voicePayload(1000, [0.5]).waveform).toHaveLength(136)
})

it.each([
  [{ duration: 12.345 }, { d: 12.3 }],
  [{ duration: 0.25 }, null],
  [{ duration: 7201 }, null],
  [{ d: 5, w: base64(40) }, { d: 5 }],
  [{ waveform: 'AQ' }, { w: 'AQ==' }],
  [null, null],
])('checks %j', (voice, meta) => expect(normalizeVoiceMeta(voice)).toEqual(meta))

it('draws bars for a note without a waveform too', () => {
  expect([4, 60, undefined].map(bubbleBarCount)).toEqual([38, 45, 38])
  expect(barHeights(null, 3, 20)).toEqual([2, 2, 2])
  expect(barHeights([31, 0], 2, 20)).toEqual([20, 2])
})

describe('an unplayed note', () => {
  const note = { id: 5, listened: false }

  it.each([
    [{}, true],
    [{ mine: true }, true],
    [{ mine: true, saved: true }, false],
    [{ mine: true, channel: true }, false],
    [{ mine: true, receiptsOn: false }, false],
    [{ channel: true, channelPlayed: true }, false],
  ])('%j', (where, unplayed) => expect(isUnplayedVoice(note, where)).toBe(unplayed))

  it('is no local bubble', () => expect(isUnplayedVoice({ id: -1, listened: false })).toBe(false))

  it('is heard by the other one', () => {
    expect(playedMarks({ senderId: 2 }, true, 1)).toBe(true)
    expect(playedMarks({ senderId: 1 }, true, 1)).toBe(false)
    expect(playedMarks({ senderId: 1 }, false, 1)).toBe(true)
  })
})
