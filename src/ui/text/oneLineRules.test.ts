import { expect, test } from 'vitest'
import { beginningThatFits, ellipsisAfter } from './oneLineRules'

const fitting = (text: string, room: number) => beginningThatFits(text, (part) => [...part].length <= room)

test.each([
  ['سلام Emma', 9, 'سلام Emma'],
  ['سلام Emma', 8, 'سلام Em'],
  // No blank before the ellipsis, and no half of an emoji.
  ['سلام Emma', 6, 'سلام'],
  ['a 👍👍 ب', 4, 'a 👍'],
  ['سلام Emma', 0, ''],
])('%j in the room of %i reads %j', (text, room, shown) => {
  expect(fitting(text, room)).toBe(shown)
})

test('the ellipsis belongs to the words before it, and ends what they are isolated in', () => {
  expect(ellipsisAfter('سلام Em')).toBe('\u2026\u200e')
  expect(ellipsisAfter('Hello سل')).toBe('\u2026\u200f')
  expect(ellipsisAfter('سلام \u2068Em')).toBe('\u2026\u200e\u2069')
  expect(ellipsisAfter('\u2068Emma\u2069 سل')).toBe('\u2026\u200f')
})
