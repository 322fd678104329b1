import { expect, it } from 'vitest'
import { type Day, isLeapJalali, toGregorian, toJalali, utcDay } from './jalali'

it.each<[Day, Day]>([
  [
    [1900, 3, 21],
    [1279, 1, 1],
  ],
  [
    [2024, 3, 19],
    [1402, 12, 29],
  ],
  [
    [2024, 3, 20],
    [1403, 1, 1],
  ],
  [
    [2025, 3, 20],
    [1403, 12, 30],
  ],
])('%j is %j in the Iranian calendar', (gregorian, jalali) => {
  expect(toJalali(...gregorian)).toEqual(jalali)
})

it('finds the way back from every day that somebody may be born on', () => {
  const wrong: Day[] = []
  for (let time = Date.UTC(1900, 0, 1); time < Date.UTC(2060, 0, 1); time += 86_400_000) {
    const day = utcDay(time)
    if (toGregorian(...toJalali(...day)).join() !== day.join()) wrong.push(day)
  }
  expect(wrong).toEqual([])
  expect([1403, 1404, 1408].map(isLeapJalali)).toEqual([true, false, true])
})
