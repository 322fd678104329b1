import { expect, test } from 'vitest'
import { parseInviteCode } from './inviteCode'

test.each([
  ['abcd1234', 'ABCD1234'],
  [' ab-cd 12-34 ', 'ABCD1234'],
  ['https://tavik.example/Invite/xY12ab', 'XY12AB'],
  ['see invite/abcdefghijklmnopqrst now', 'ABCDEFGHIJKLMNOP'],
  ['Join the server "\u2068Dice & Tea\u2069" on Tavik — invite code: \u2066ABCD1234\u2069', 'ABCD1234'],
  ['به سرور «\u2068Tea\u2069» در تاویک بپیوندید — کد دعوت: \u2066ABCD1234\u2069', 'ABCD1234'],
  ['abc12', null],
  ['a'.repeat(17), null],
  ['', null],
])('an invitation typed as %j', (typed, code) => {
  expect(parseInviteCode(typed)).toBe(code)
})
