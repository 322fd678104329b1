import { expect, it } from 'vitest'
import { type BirthPick, monthLength, pickWith, readPick, yearsFor } from './birthDateRules'

const pick = (y: number | null, m: number | null, d: number | null): BirthPick => ({ y, m, d })
const noon = Date.parse('2026-12-17T12:00:00Z')

it('offers the years from today back to 1900', () => {
  const ends = (years: number[]) => [years[0], years.at(-1)]
  expect(ends(yearsFor('jalali', noon))).toEqual([1405, 1279])
  expect(ends(yearsFor('gregorian', noon))).toEqual([2026, 1900])
})

it.each<[string, Parameters<typeof readPick>, ReturnType<typeof readPick>]>([
  ['nothing', ['jalali', pick(null, null, null)], { state: 'empty' }],
  ['no month', ['jalali', pick(1392, null, 26)], { state: 'partial' }],
  ['13 today', ['jalali', pick(1392, 9, 26), noon], { state: 'ok', iso: '2013-12-17' }],
  ['13 tomorrow', ['jalali', pick(1392, 9, 27), noon], { state: 'young', iso: '2013-12-18' }],
  [
    '13 in Iran already',
    ['gregorian', pick(2013, 12, 18), noon + 9 * 3_600_000],
    { state: 'ok', iso: '2013-12-18' },
  ],
  ['today', ['gregorian', pick(2026, 12, 17), noon], { state: 'young', iso: '2026-12-17' }],
  ['not born yet', ['gregorian', pick(2026, 12, 18), noon], { state: 'bad' }],
  ['no such day', ['gregorian', pick(2001, 2, 29), noon], { state: 'bad' }],
  ['before 1900', ['jalali', pick(1278, 5, 5), noon], { state: 'bad' }],
])('reads a date of birth: %s', (_, args, result) => {
  expect(readPick(...args)).toEqual(result)
})

it('takes back a day that its month does not have', () => {
  expect(monthLength('jalali', null, 12)).toBe(30)
  expect(pickWith('jalali', pick(1403, 12, 30), 'y', 1404)).toEqual(pick(1404, 12, null))
  expect(pickWith('gregorian', pick(null, null, 31), 'm', 4)).toEqual(pick(null, 4, null))
  expect(pickWith('gregorian', pick(null, 2, 29), 'y', 2004)).toEqual(pick(2004, 2, 29))
})
