import { expect, it } from 'vitest'
import { scrollToClear, shrunk } from './authScreenRules'

it('collapses a block to its least height, and one lower than that not at all', () => {
  const shrink = { to: 0, fade: true, minHeight: 12 }
  expect(shrunk(shrink, 50, 1)).toMatchObject({ marginBottom: -38, opacity: 0 })
  expect(shrunk(shrink, 50, 0.5)).toMatchObject({ marginBottom: -19, opacity: 0.5 })
  expect(shrunk(shrink, 8, 1).marginBottom).toBe(0)
})

const box = (y: number, height: number) => ({ x: 0, y, width: 300, height })
const screen = box(0, 800)

it.each([
  ['a card that reaches under the keyboard', box(200, 300), box(250, 54), 12],
  ['a card that clears it', box(100, 300), box(250, 54), 0],
  ['a tall card, whose field stops at the top', box(0, 700), box(100, 54), 68],
  ['a field above the top', box(-200, 500), box(-20, 54), -52],
])('scrolls for %s', (_, card, field, distance) => {
  expect(scrollToClear({ screen, card, field }, 24, 300)).toBe(distance)
})
