import { expect, test } from 'vitest'
import { fieldRun } from './composerFieldRules'

test.each([
  ['', 'Write a message…', 'ltr', false],
  ['', 'پیام بنویسید…', 'rtl', false],
  ['021 8888 7777', 'پیام بنویسید…', 'ltr', false],
  ['سلام\n\n12', 'Write a message…', 'rtl', false],
  ['Hello\nسلام', 'پیام بنویسید…', 'ltr', true],
] as const)('%j with the hint %j runs %s', (text, hint, direction, isMixed) => {
  expect(fieldRun(text, hint)).toMatchObject({ direction, isMixed })
})
