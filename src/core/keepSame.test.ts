import { expect, it } from 'vitest'
import { keepSame } from './keepSame'

interface Row {
  id: number
  name: string
  mutes?: Record<number, string>
}

const before: Row[] = [
  { id: 1, name: 'a', mutes: { 5: 'forever' } },
  { id: 2, name: 'b', mutes: {} },
]

it('keeps what is equal, wherever it stands', () => {
  expect(keepSame(before, structuredClone(before))).toBe(before)
  const next = keepSame<Row[]>(before, [
    { id: 3, name: 'c' },
    { id: 2, name: 'b', mutes: {} },
    { id: 1, name: 'A', mutes: { 5: 'forever' } },
  ])
  expect(next.map(({ name }) => name)).toEqual(['c', 'b', 'A'])
  expect(next[1]).toBe(before[1])
  expect(next[2]?.mutes).toBe(before[0]?.mutes)
})

it.each([
  [{ a: 1 }, { b: 1 }],
  [{ a: undefined }, { b: undefined }],
  [{ a: 1 }, { a: 1, b: 2 }],
  [{ a: 1, b: 2 }, { a: 1 }],
  [[1, 2], [1]],
  [[1], { 0: 1 }],
  [{}, null],
  [null, {}],
  [
    [{ id: 1 }, { id: 2 }],
    [{ id: 2 }, { id: 1 }],
  ],
])('gives the new value where %j became %j', (old, now) => {
  expect(keepSame(old, now)).toEqual(now)
  expect(keepSame(old, now)).not.toBe(old)
})
