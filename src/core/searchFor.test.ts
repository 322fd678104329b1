import { expect, it } from 'vitest'
import { searchFor } from './searchFor'

it.each([
  ['another keyboard', '\u0643\u0631\u064a\u0645 \u0665', 'کریم ۵', true],
  ['a joiner', 'ذخیره\u200cشده', 'پیام\u200cهای ذخیره\u200cشده', true],
  ['a blank for a joiner', 'ذخیره شده', 'پیام\u200cهای ذخیره\u200cشده', true],
  ['nothing for a joiner', 'ذخیرهشده', 'پیام\u200cهای ذخیره\u200cشده', true],
  ['capitals and blanks around', ' SARA ', 'Sara Nouri', true],
  ['the end of one word and the beginning of the next', 'an', 'Sara Nouri', false],
  ['nothing', ' ', '', true],
])('finds a name by %s', (_, typed, name, isFound) => {
  expect(searchFor(typed)(null, name)).toBe(isFound)
})
