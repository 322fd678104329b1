import { expect, test } from 'vitest'
import { tokenClaims, tokenIssuedAt, tokenVersionOf } from './sessionToken'

const claims = { name: 'سلام 🐈 ÿ?>', iat: 1_700_000_000, tv: 3 }

test.each(['base64', 'base64url'] as const)('reads a token in %s', (encoding) => {
  const token = `head.${Buffer.from(JSON.stringify(claims)).toString(encoding)}.sign`
  expect(tokenClaims(token)).toEqual(claims)
  expect([tokenIssuedAt(token), tokenVersionOf(token)]).toEqual([1_700_000_000_000, 3])
})

test.each(['no token', 'a.b c.d', 'a.b*c.d', `a.${Buffer.from([0xff, 0x41]).toString('base64')}.d`, null])(
  '%s tells nothing',
  (token) =>
    expect([tokenClaims(token), tokenIssuedAt(token), tokenVersionOf(token)]).toEqual([null, null, -1]),
)
