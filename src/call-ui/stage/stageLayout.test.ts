/*
 * Pins down the pure layout rules with concrete screens: the size and corners of the small
 * picture, the tile grids, who gets which slot, and whose tile is focused. No component is
 * rendered; each case calls the functions with plain numbers and compares what comes back. The
 * expected values follow from the paddings, gaps and limits in the rules, so a change to one of
 * those constants will move them.
 */
import { describe, expect, it, test } from 'vitest'
import { focusRects, gridColumns, gridRects } from './gridRules'
import { callLayout, focusOf } from './layoutRules'
import { nearestCorner, pipCorners, pipSize, wordsPlace } from './pipRules'
import type { CallPerson } from './stageTypes'

// The last row meets two limits: shape 3 is clamped to 2.2, and the natural width of about 185 is
// cut to 165, 46% of the screen. The height shrinks by the same factor, from about 84 to 75.
test.each([
  [360, 0.75, 108, 144],
  [412, 0, 124, 165],
  [320, 0.75, 97, 130],
  [900, 0.75, 135, 180],
  [360, 16 / 9, 165, 93],
  [360, 3, 165, 75],
])('on a screen %i wide a picture of shape %f floats at %i x %i', (screen, aspect, w, h) => {
  expect(pipSize(screen, aspect)).toEqual({ w, h })
})

test('a thrown picture goes to the corner ahead of it, not to the nearest', () => {
  const corners = pipCorners({ w: 360, h: 780 }, { w: 108, h: 144 }, { side: 16, top: 60, bottom: 100 })
  expect(nearestCorner(200, 80, 0, 0, corners)).toBe(1)
  // At 0.15 s ahead the aim is x = 200 - 300 = -100, which is nearest to the left corner at 16.
  expect(nearestCorner(200, 80, -2000, 0, corners)).toBe(0)
  expect(nearestCorner(200, 80, -2000, 4000, corners)).toBe(2)
  // With no corners the answer is still 0, so callers must check that the corner exists.
  expect(nearestCorner(0, 0, 0, 0, [])).toBe(0)
})

test.each([
  ['none floats', -1, { left: 12, right: 12 }],
  ['it floats at the top', 1, { left: 12, right: 12 }],
  ['it floats at the left', 2, { left: 136, right: 12 }],
  ['it floats at the right', 3, { left: 12, right: 136 }],
])('the words at the foot stand beside the small picture: %s', (_case, corner, place) => {
  // The left corners start at 16 and the right ones at 236, so either way the words keep 12 + 124
  // = 136 from the side with the picture.
  const corners = pipCorners({ w: 360, h: 780 }, { w: 108, h: 144 }, { side: 16, top: 60, bottom: 100 })
  expect(wordsPlace(corner, corners, 360)).toEqual(place)
})

describe('tiles', () => {
  it('stand in as many columns as the screen has room for', () => {
    expect([1, 2, 3, 4, 5].map((count) => gridColumns(count, false))).toEqual([1, 1, 2, 2, 2])
    expect([1, 2, 3, 4, 5, 6, 7].map((count) => gridColumns(count, true))).toEqual([1, 2, 3, 2, 3, 3, 4])
  })

  it('fill the height, and centre a last short row', () => {
    const { rects } = gridRects(3, 360, 600)
    expect(rects[2]).toEqual({ x: 98.5, y: 303, w: 163, h: 285 })
    // Four columns of 186.5; the second row holds three, which leaves 196.5 to halve: 12 + 98.25.
    expect(gridRects(7, 800, 360).rects[4]?.x).toBe(110.25)
  })

  it('scroll rather than become too low', () => {
    expect(gridRects(9, 360, 600)).toMatchObject({ height: 910, columns: 2 })
  })

  // In the first case one strip row of 132 and a gap of 10 come off 580, leaving 438.
  it.each([
    { count: 2, focus: 0, size: [360, 600], big: { w: 336, h: 438 }, height: 600 },
    { count: 5, focus: 0, size: [360, 600], big: { w: 336, h: 319 }, height: 623 },
    { count: 6, focus: 1, size: [800, 360], big: { w: 616, h: 340 }, height: 420 },
    { count: 1, focus: 0, size: [360, 600], big: { w: 336, h: 580 }, height: 600 },
  ])('leave the most room to the focused one of $count', ({ count, focus, size, big, height }) => {
    const [width = 0, room = 0] = size
    const layout = focusRects(count, focus, width, room)
    expect(layout.rects).toHaveLength(count)
    // Compared loosely, since a share such as 0.55 * 580 needn't come out exact in floating point.
    expect(layout.rects[focus]?.w).toBeCloseTo(big.w)
    expect(layout.rects[focus]?.h).toBeCloseTo(big.h)
    expect(layout.height).toBeCloseTo(height)
  })
})

describe('the stage', () => {
  // Person 1 is always the user.
  const person = (id: number, video = false): CallPerson => ({ id, isMe: id === 1, video, aspect: 0 })
  const place = (people: CallPerson[], swapped = false) => {
    const { mode, slots } = callLayout({
      people,
      screen: { w: 360, h: 780 },
      grid: { top: 80, bottom: 120 },
      pip: { side: 16, top: 90, bottom: 130 },
      swapped,
      corner: 1,
      focus: null,
    })
    // The mode first, then each person's slot kind in the order given.
    return [mode, ...people.map(({ id }) => slots[id]?.kind)]
  }

  // Swapping reverses the roles only if the user has a picture; without one, the other person
  // fills the screen either way.
  it.each([
    ['nobody has a picture', [person(1), person(2)], false, ['grid', 'tile', 'tile']],
    ['only the other has one', [person(1), person(2, true)], false, ['duo', 'hidden', 'stage']],
    ['that stays so when swapped', [person(1), person(2, true)], true, ['duo', 'hidden', 'stage']],
    ['only I have one', [person(1, true), person(2)], false, ['duo', 'stage', 'pip']],
    ['and swapped', [person(1, true), person(2)], true, ['duo', 'pip', 'stage']],
    ['both have one', [person(1, true), person(2, true)], false, ['duo', 'pip', 'stage']],
    ['both, swapped', [person(1, true), person(2, true)], true, ['duo', 'stage', 'pip']],
    ['I am alone', [person(1, true)], false, ['duo', 'stage']],
    ['we are three', [person(1, true), person(2, true), person(3)], false, ['grid', 'tile', 'tile', 'tile']],
  ])('%s', (_case, people, swapped, expected) => {
    expect(place(people, swapped)).toEqual(expected)
  })

  it('is for the last who shares a screen, unless somebody else was chosen', () => {
    // 6 is the last sharer but has no video, so the choice falls back to 5.
    expect(focusOf('auto', [4, 5, 6], [4, 5])).toBe(5)
    expect(focusOf(null, [4], [4])).toBeNull()
    expect(focusOf(7, [4], [4])).toBeNull()
  })
})
