import { expect, test } from 'vitest'
import { clip, encodePart, withoutPiles } from './textCut'

test('a cut never leaves half an emoji', () => {
  expect(clip('ab🐈', 3)).toBe('ab')
  expect(clip('ab🐈', 4)).toBe('ab🐈')
  expect(clip('abc', 2)).toBe('ab')
  expect(clip('a', 60)).toBe('a')
})

test('any text can stand in an address', () => {
  expect(encodePart('گربه 🐈&?')).toBe(encodeURIComponent('گربه 🐈&?'))
  expect(decodeURIComponent(encodePart('a\ud83d'))).toBe('a\ufffd')
  expect(decodeURIComponent(encodePart('\udc08b🐈'))).toBe('\ufffdb🐈')
})

test('keeps the marks of any script, but no pile of them', () => {
  const written = 'مُحَمَّدٌ Việt 👩🏽‍🚀 1️⃣'
  expect(withoutPiles(written)).toBe(written)
  expect(withoutPiles(`a${'\u0301'.repeat(100_000)}b`)).toBe(`a${'\u0301'.repeat(30)}b`)
})
