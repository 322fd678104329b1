import { expect, it } from 'vitest'
import { inboundTotals, lkCapable, lkUrl, nextPoor, parseLkPrefs, qualityFromStats, uidOf } from './lkRules'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const T = 1_800_000_000_000
const clean = parseLkPrefs(null)

it('rests longer after each failure of a streak, and begins anew after a good call or half a day', () => {
  let prefs = clean
  const rests = [0, 1, 2, 3, 4].map((hours) => {
    prefs = nextPoor(prefs, T + hours * HOUR)
    return (prefs.poorUntil - T - hours * HOUR) / MINUTE
  })
  expect(rests).toEqual([10, 30, 120, 360, 360])
  expect(nextPoor(prefs, T + 5 * HOUR, MINUTE).fails).toBe(1)
  expect(nextPoor(prefs, T + 16 * HOUR).fails).toBe(1)
  const capableAt = (now: number) => lkCapable({ hasModule: true, prefs, now })
  expect([capableAt(prefs.poorUntil - 1), capableAt(prefs.poorUntil)]).toEqual([false, true])
})

it.each([
  ['no file', null, clean],
  ['no JSON', '{', clean],
  ['a day of rest from an older version', { poorUntil: T }, nextPoor(clean, T - 24 * HOUR)],
  [
    'odd numbers',
    { off: 1, fails: -2.5, poorUntil: 'x', lastFailAt: null },
    { off: false, poorUntil: 0, fails: 0, lastFailAt: 0 },
  ],
])('reads %s', (_name, stored, prefs) => {
  expect(parseLkPrefs(typeof stored === 'object' ? JSON.stringify(stored) : stored)).toEqual(prefs)
})

it('counts frames that were lost, and those filled in beyond them', () => {
  const report = (received: number, lost: number, concealed: number, silent: number) =>
    new Map([
      ['a', { type: 'outbound-rtp', kind: 'audio', packetsReceived: 9 }],
      [
        'b',
        {
          type: 'inbound-rtp',
          kind: 'audio',
          packetsReceived: received,
          packetsLost: lost,
          concealedSamples: concealed,
          silentConcealedSamples: silent,
        },
      ],
    ])
  const before = inboundTotals([report(50, 1, 960, 0), null])
  const now = inboundTotals([report(150, 3, 5760, 960)])
  expect(qualityFromStats(before, now)).toEqual({ frames: 102, lost: 2, late: 2 })
  expect(qualityFromStats(now, before).frames).toBe(0)
})

it.each([
  ['https://a.test/', '/rtc', 'wss://a.test/rtc'],
  ['HTTP://a.test', 'rtc', 'ws://a.test/rtc'],
])('finds the room at %s and %s', (base, path, url) => {
  expect(lkUrl(base, path)).toBe(url)
})

it('knows people by the first part of their name', () => {
  expect(['17.seat', '0.seat', 'x.1', '', undefined].map(uidOf)).toEqual([17, null, null, null, null])
})
