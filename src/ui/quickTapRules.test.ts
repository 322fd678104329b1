import { expect, test } from 'vitest'
import { makeTapFilter } from './quickTapRules'

/** The clock of touches began long before the app's. */
const APART = 86_400_000

interface Second {
  madeAt: number
  /** Otherwise the app hears of it at once. */
  heardAt?: number
  pageY?: number
}

/** The first touch is made at 1000, and the app draws what it did at 1300. */
function isDropped(second: Second, between?: (filter: ReturnType<typeof makeTapFilter>) => void): boolean {
  const filter = makeTapFilter()
  const { madeAt, heardAt = madeAt, pageY = 100 } = second
  const drawn: ((now: number) => void)[] = []
  filter.isEarly({ pageX: 100, pageY: 100, timestamp: APART + 1000 }, 1005)
  if (between) between(filter)
  else filter.end((tell) => drawn.push(tell))
  if (heardAt >= 1300) drawn.forEach((tell) => tell(1300))
  return filter.isEarly({ pageX: 110, pageY, timestamp: APART + madeAt }, heardAt)
}

test.each<[string, Second, boolean]>([
  ['before the drawing', { madeAt: 1150 }, true],
  ['before the drawing, heard of later', { madeAt: 1150, heardAt: 1400 }, true],
  ['after the drawing', { madeAt: 1310 }, false],
  ['on the next row', { madeAt: 1150, pageY: 136 }, false],
])('a second touch %s', (_what, second, dropped) => {
  expect(isDropped(second)).toBe(dropped)
})

test('after a touch that did nothing, or became a scroll, the next one counts', () => {
  expect(isDropped({ madeAt: 1050 }, (filter) => filter.forget())).toBe(false)
  expect(isDropped({ madeAt: 1050 }, () => {})).toBe(false)
})

test('a dropped touch does not hold up the one after it', () => {
  const filter = makeTapFilter()
  const place = { pageX: 100, pageY: 100 }
  filter.isEarly({ ...place, timestamp: 1000 }, 1000)
  filter.end((tell) => tell(1100))
  expect(filter.isEarly({ ...place, timestamp: 1090 }, 1110)).toBe(true)
  filter.end(() => {})
  expect(filter.isEarly({ ...place, timestamp: 1130 }, 1130)).toBe(false)
})
