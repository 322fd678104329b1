import { expect, test } from 'vitest'
import { parseInviteCode } from './inviteCode'

test.each([
  ['abcd1234', 'ABCD1234'],
  [' ab-cd 12-34 ', 'ABCD1234'],
  ['https://tavik.example/Invite/xY12ab', 'XY12AB'],
  ['see invite/abcdefghijklmnopqrst now', 'ABCDEFGHIJKLMNOP'],
  ['abc12', null],
  ['a'.repeat(17), null],
  ['', null],
])('an invitation typed as %j', (typed, code) => {
  expect(parseInviteCode(typed)).toBe(code)
})
