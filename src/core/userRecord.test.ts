import { expect, test } from 'vitest'
import { userFromMe } from './accountGate'
import { readUser } from './userRecord'

const sara = { id: 2, username: 'sara', displayName: 'Sara', avatar: null, status: 'online' }

test('fields that would break a screen never reach the record', () => {
  const broken = { username: { a: 1 }, displayName: 7, avatar: [], status: 'gone', phone: {}, bio: 'hello' }
  expect(readUser({ ...sara, ...broken })).toEqual({ id: 2, username: '', displayName: '', bio: 'hello' })
  expect(userFromMe(readUser(sara), broken as never)).toMatchObject({ ...sara, bio: 'hello' })
})

test.each([null, 'sara', [], {}, { id: 0 }, { id: 'x' }])('%j is no user', (value) => {
  expect(readUser(value)).toBeNull()
})
