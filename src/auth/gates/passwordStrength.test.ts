import { expect, test } from 'vitest'
import { passwordStrength } from './passwordStrength'

test.each([
  ['', 0],
  ['abc', 1],
  ['abcdefgh', 1],
  ['Abcdefgh1', 3],
  ['Abcdefgh123!', 4],
])('strength of "%s" is %i', (password, strength) => {
  expect(passwordStrength(password)).toBe(strength)
})
