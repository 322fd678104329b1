import { expect, it } from 'vitest'
import { formatDuration, tileSize, toggleSelected } from './galleryRules'

it('counts the chosen in their order, up to the most that one send takes', () => {
  const ten = Array.from('abcdefghij')
  expect(toggleSelected(ten, 'k')).toEqual({ selected: ten, full: true })
  expect(toggleSelected(ten, 'a')).toEqual({ selected: ten.slice(1), full: false })
  expect(toggleSelected(['b'], 'a')).toEqual({ selected: ['b', 'a'], full: false })
})

it.each([
  [59_499, '0:59'],
  [59_500, '1:00'],
  [3_600_000, '1:00:00'],
  [-5, '0:00'],
  [NaN, '0:00'],
])('writes %d ms as %s', (ms, text) => expect(formatDuration(ms)).toBe(text))

it('fits three tiles into a window of any width', () => {
  expect([tileSize(360), tileSize(2)]).toEqual([118, 1])
})
