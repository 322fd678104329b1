import { expect, it } from 'vitest'
import { cleanEmail } from './emailRules'

it.each([
  [' Sara.M@Example.CO.uk ', 'sara.m@example.co.uk'],
  [`${'a'.repeat(64)}@b-c.io`, `${'a'.repeat(64)}@b-c.io`],
  [`${'a'.repeat(65)}@b.io`, null],
  [`a@${'b.'.repeat(126)}io`, null],
  ['a@b@c.io', null],
  ['a b@c.io', null],
  ['a@localhost', null],
  ['a@b.c', null],
  ['a@b.c1', null],
  ['a@-b.io', null],
  ['a@b-.io', null],
  [undefined, null],
])('%s gives the address %s', (typed, address) => {
  expect(cleanEmail(typed)).toBe(address)
})
