import { expect, it } from 'vitest'
import { cleanUsernameInput, passwordProblem, signupStrength, usernameProblem } from './signUpRules'

it.each([
  ['ali reza', 'username_space'],
  ['ali\ufeffreza', 'username_space'],
  ['سا', 'username_persian'],
  ['ali', 'username_length'],
  ['a'.repeat(31), 'username_length'],
  ['ali-reza', 'username_chars'],
  ['1234567', 'username_digits'],
  ['123456', null],
  ['Deleted_x1', 'username_reserved'],
  ['Ali_Reza', null],
])('the username %s: %s', (name, problem) => {
  expect(usernameProblem(name)).toBe(problem)
})

it.each([
  ['abcde', 'password_short'],
  ['x'.repeat(129), 'password_long'],
  ...[
    ...['abcdef', 'fedcba', 'QWERTY', 'mnbvcxz', '098765', '9876543'],
    ...['xqwerty', 'xyqwerty', 'qwertyx', 'qwertyxy'],
    ...['ababab', 'aaa111', '123123', 'ab12ab12', 'abc1abc1'],
    ...['Password1', 'iloveyou', 'esteghlal'],
  ].map((password): [string, string] => [password, 'weak_password']),
  ['xqwertyz', null],
  ['xyzabc', null],
  ['abab12', null],
  ['myALEXpass', 'password_has_username'],
])('the password %s: %s', (password, problem) => {
  expect(passwordProblem(password, { username: 'alex' })).toBe(problem)
})

it('lets a password contain a username of two characters', () => {
  expect(passwordProblem('alpine-hut', { username: 'al' })).toBeNull()
})

it('keeps a username in lower case, without blanks and Persian digits', () => {
  expect(cleanUsernameInput('Ali Reza۱۲')).toBe('alireza12')
})

it.each([
  ['', 0],
  ['abc', 0],
  ['abcdef', 1],
  ['Abcdef', 2],
  ['abcdefghij', 2],
  ['12345!', 2],
  ['Abcdefghij', 3],
  ['Abcdefgh1!', 4],
])('the strength of "%s" is %i', (password, strength) => {
  expect(signupStrength(password)).toBe(strength)
})
