import { describe, expect, it } from 'vitest'
import { EMOJI_GROUPS } from './emojiTable'
import { clusterStart, deleteBefore, insertAt } from './emojiTextRules'

it.each([
  [undefined, 'abcdefX', 7],
  [{ start: 5, end: 2 }, 'abXf', 3],
  [{ start: 50, end: 60 }, 'abcdefX', 7],
])('inserts at %j', (selection, text, cursor) => {
  expect(insertAt('abcdef', selection, 'X')).toEqual({ text, cursor })
})

describe('the delete key', () => {
  const thumb = '\u{1f44d}\u{1f3fd}'
  const family = '\u{1f468}\u200d\u{1f469}\u200d\u{1f467}\u200d\u{1f466}'
  const england = '\u{1f3f4}\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f}'
  const iran = '\u{1f1ee}\u{1f1f7}'

  it.each([
    ['a toned thumb', `a${thumb}`, 'a'],
    ['a keycap', 'a#\ufe0f\u20e3', 'a'],
    ['a family', `${family}${family}`, family],
    ['the rainbow flag', 'a\u{1f3f3}\ufe0f\u200d\u{1f308}', 'a'],
    ['a flag of tags', `a${england}`, 'a'],
    ['a letter and its joiner', 'ab\u200d', 'a'],
    ['one of two flags', iran + iran, iran],
    ['the odd half of a flag', `${iran}\u{1f1ee}`, iran],
    ['an emoji joined to a letter', 'a\u200d😀', 'a\u200d'],
    ['a combining mark alone', 'e\u0301', 'e'],
    ['a vowel mark alone', 'ب\u064e', 'ب'],
    ['nothing', '', ''],
  ])('takes %s', (_, text, left) => expect(deleteBefore(text)).toEqual({ text: left, cursor: left.length }))

  it('takes a selection whole, and never half a pair', () => {
    expect(deleteBefore('abcd', { start: 3, end: 1 })).toEqual({ text: 'ad', cursor: 1 })
    expect(deleteBefore('a😀b', { start: 2, end: 2 })).toEqual({ text: 'ab', cursor: 1 })
    expect(deleteBefore('abc', { start: 0, end: 0 })).toEqual({ text: 'abc', cursor: 0 })
  })
})

it('has a table of whole emoji, none of them twice', () => {
  const all = EMOJI_GROUPS.flatMap(({ list }) => list)
  expect(EMOJI_GROUPS.map(({ list }) => list.length)).toEqual([482, 128, 120, 79, 210, 232, 219, 268])
  expect(new Set(all).size).toBe(all.length)
  expect(all.filter((emoji) => clusterStart(emoji, emoji.length) !== 0)).toEqual([])
})
