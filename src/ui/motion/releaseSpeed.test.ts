import { expect, it } from 'vitest'
import { NO_STEP, releaseSpeed, stepOf } from './releaseSpeed'

it.each([
  ['along', 900, 30, 900],
  ['back, after a step along', -1700, 32, 0],
  ['along, with a shake at its end', 900, -2, 900],
  ['back, as the finger went', -900, -20, -900],
])('lets go %s', (_name, velocityY, changeY, y) => {
  expect(releaseSpeed({ velocityX: 0, velocityY }, stepOf({ changeX: 0, changeY }))).toEqual({ x: 0, y })
})

it('throws nothing after a rest', () => {
  expect(releaseSpeed({ velocityX: 800, velocityY: 800 }, { ...NO_STEP, at: -1000 })).toEqual({ x: 0, y: 0 })
})
