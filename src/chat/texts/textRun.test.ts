import { expect, test } from 'vitest'
import { messageRun, textRun } from './textRun'

test.each([
  ['Hello.', 'ltr', 'ltr', false, false],
  ['سلام.\nHello.', 'rtl', 'ltr', true, false],
  ['Hello.\nسلام.\n12', 'ltr', 'ltr', true, false],
  ['سلام\n😀', 'rtl', 'rtl', false, true],
  ['سلام\n12\nچطوری؟', 'rtl', 'rtl', false, false],
  ['😀', 'ltr', 'ltr', false, false],
])('%j runs %s and ends %s', (text, direction, last, isMixed, isMarked) => {
  const run = { direction, last, isMixed, mark: isMarked ? '\u200f' : null }
  expect(textRun(text, 'ltr')).toEqual(run)
})

test('a sentence runs its own way behind the name that begins it', () => {
  const mentions = [{ u: 5, n: 'Sara', o: 0, l: 5 }]
  expect(messageRun('@sara سلام، خوبی؟', { mentions }).direction).toBe('rtl')
  expect(messageRun('@سارا', { mentions }).direction).toBe('rtl')
})
