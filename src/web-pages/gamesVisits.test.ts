import { expect, test } from 'vitest'
import { gamesScreenMounted, isGamesScreenOpen, rememberRoom, roomToResume } from './gamesVisits'

test('a room is resumed by the same user, within 40 seconds', () => {
  rememberRoom('/games/abcdef', 7, 1000)
  expect(roomToResume(7, 40_999)).toBe('/games/ABCDEF')
  expect([roomToResume(7, 41_000), roomToResume(8, 1001), roomToResume(null, 1001)]).toEqual([
    null,
    null,
    null,
  ])
  rememberRoom('/arena/snake', 7, 1000)
  expect(roomToResume(7, 1001)).toBeNull()
})

test('counts the games screens on the stack', () => {
  const [first, second] = [gamesScreenMounted(), gamesScreenMounted()]
  first()
  expect(isGamesScreenOpen()).toBe(true)
  second()
  second()
  gamesScreenMounted()
  expect(isGamesScreenOpen()).toBe(true)
})
