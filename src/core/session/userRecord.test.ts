import { expect, test } from 'vitest'
import type { User } from '@/core/protocol'
import { readFriendships, readPeople, readUser, userFromMe } from './userRecord'

const sara = { id: 2, username: 'sara', displayName: 'Sara', avatar: null, status: 'online' }

test('fields that would break a screen never reach the record', () => {
  const broken = { username: { a: 1 }, displayName: 7, avatar: [], status: 'gone', phone: {}, bio: 'hello' }
  expect(readUser({ ...sara, ...broken })).toEqual({ id: 2, username: '', displayName: '', bio: 'hello' })
  expect(userFromMe(readUser(sara), broken as never)).toMatchObject({ ...sara, bio: 'hello' })
})

test('a missing flag lifts the gate, and no secret reaches the record', () => {
  const user = { id: 1, username: 'sara', mustChangePassword: false, needsContact: false } as User
  const held = { ...user, mustChangePassword: true, contactDeadline: '2027-01-01T00:00:00Z', bio: 'hi' }
  const reply = { username: 'sara2', token: 'a.b.c', deviceTrust: 'note', passwordWithoutCurrentS: 60 }
  expect(userFromMe(held, reply)).toEqual({
    ...user,
    username: 'sara2',
    bio: 'hi',
    awaitingApproval: false,
    contactDeadline: null,
    abroadStatus: null,
  })
})

test.each([null, 'sara', [], {}, { id: 0 }, { id: 'x' }])('%j is no user', (value) => {
  expect(readUser(value)).toBeNull()
})

test('people found by a search can always be drawn', () => {
  const found = readPeople([
    { ...sara, isOnline: 1 },
    { id: 3, username: { a: 1 }, avatar: 7 },
    { id: 'x' },
    [],
  ])
  expect(found).toEqual([
    { id: 2, username: 'sara', displayName: 'Sara', avatar: null, isOnline: false },
    { id: 3, username: '', displayName: '', avatar: null, isOnline: false },
  ])
})

test('a friendship without its person is left out', () => {
  const rows = [{ id: 1 }, null, { id: 2, user: null }, { id: 3, user: { id: 4, username: 'omid' } }]
  expect(readFriendships(rows).map(({ id, user }) => [id, user.username])).toEqual([[3, 'omid']])
})
