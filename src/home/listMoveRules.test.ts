import { expect, test } from 'vitest'
import { makeHeightBook, moveOffset, reorderShifts, restingInner, restingSlop } from './listMoveRules'

const keys = (text: string) => [...text]
const shifts = (before: string, after: string, heightOf = (_: string) => 70) =>
  Object.fromEntries(reorderShifts(keys(before), keys(after), heightOf))

test.each([
  ['a message brings the last chat to the top', 'ABCDE', 'EABCD', { E: 280, A: -70, B: -70, C: -70, D: -70 }],
  ['a new chat pushes the others down', 'AB', 'NAB', { A: -70, B: -70 }],
  ['a chat that goes lets the lower ones up', 'ABC', 'AC', { C: 70 }],
  ['the same order', 'ABC', 'ABC', {}],
  ['rows appear where there were none', '', 'ABC', {}],
])('%s', (_, before, after, expected) => {
  expect(shifts(before, after)).toEqual(expected)
})

test('rows move by the heights that were measured, others by a typical one', () => {
  const book = makeHeightBook()
  expect(shifts('AB', 'BA', book.of)).toEqual({})
  book.note('A', 100)
  book.note('B', 60)
  book.note('B', 0)
  expect(shifts('ACB', 'BAC', book.of)).toEqual({ B: 160, A: -60, C: -60 })
})

test('the two offsets of a cell meet at its place after any number of moves', () => {
  const outer = [280, -70, -5000, 40].reduce((sum, shift) => moveOffset(sum, shift, 800), 0)
  expect(outer).toBe(280 - 70 - 800 + 40)
  expect(outer + restingInner(outer)).toBe(0)
  expect(Object.is(restingInner(0), 0)).toBe(true)
  expect(moveOffset(30, 70, 0)).toBe(30)
})

test('a moved layer reaches back to where its content is touched', () => {
  expect([0, 69.5, -69.5].map(restingSlop)).toEqual([
    undefined,
    { top: 70, bottom: 0 },
    { top: 0, bottom: 70 },
  ])
})
