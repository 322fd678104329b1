import { expect, test } from 'vitest'
import { cleanCode } from './cleanCode'

test.each([
  ['۱۲۳-۴۵۶۷', '123456'],
  [' ٠٩ ab8', '098'],
  ['Your Tavik code: 123456. It ends in 5 minutes.', '123456'],
  ['تا ۵ دقیقه: ۱۲۳۴۵۶', '123456'],
  ['', ''],
])('the code in "%s"', (input, code) => {
  expect(cleanCode(input)).toBe(code)
})
