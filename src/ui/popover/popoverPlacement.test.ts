import { expect, test } from 'vitest'
import { placePopover, type PlaceOptions } from './popoverPlacement'

const screen = { width: 400, height: 800 }
const insets = { top: 24, right: 0, bottom: 48, left: 0 }
const place = (options: Omit<PlaceOptions, 'screen' | 'insets'>) =>
  placePopover({ screen, insets, ...options })

test('near the bottom a menu opens above the finger, its right edge there', () => {
  expect(place({ anchor: { x: 350, y: 700 }, menu: { width: 230, height: 200 } })).toMatchObject({
    originX: 'right',
    originY: 'bottom',
    left: 120,
    top: 498,
    headerTop: 498,
    height: 200,
    maxHeight: null,
    pivotX: 350,
    pivotY: 698,
  })
})

test('a header stands above the menu and is placed with it', () => {
  const anchor = { x: 20, y: 100, width: 120, height: 40 }
  expect(
    place({ anchor, menu: { width: 230, height: 300 }, header: { width: 200, height: 48 } }),
  ).toMatchObject({ left: 20, headerLeft: 20, headerTop: 146, top: 202, pivotX: 20, pivotY: 146 })
})

test('a menu higher than the screen is cut and scrolls', () => {
  const anchor = { x: 20, y: 100, width: 120, height: 40 }
  expect(place({ anchor, menu: { width: 230, height: 900 } })).toMatchObject({
    top: 32,
    headerTop: 32,
    maxHeight: 712,
    height: 712,
    originY: 'top',
  })
})

test('a menu is pushed back from the edge, and grows out of where it is', () => {
  expect(place({ anchor: { x: 200, y: 400 }, menu: { width: 230, height: 100 } })).toMatchObject({
    originX: 'left',
    left: 162,
    pivotX: 162,
  })
})

test('a wide header lines up with the side that lies at the anchor', () => {
  expect(
    place({
      anchor: { x: 380, y: 400, width: 0, height: 30 },
      menu: { width: 220, height: 250 },
      header: { width: 300, height: 52 },
      prefer: 'above',
    }),
  ).toMatchObject({ originX: 'right', left: 160, headerLeft: 80, headerTop: 84, top: 144, pivotY: 394 })
})

test('a page that grows stays on its side until the other one has more room', () => {
  const small = { width: 230, height: 100 }
  const large = { width: 230, height: 420 }
  const middle = { anchor: { x: 100, y: 400 }, menu: small, prefer: 'above' as const }
  const kept = place(middle)
  expect(place({ ...middle, menu: large, keep: kept })).toMatchObject({ above: true, headerTop: 32 })

  const high = { anchor: { x: 100, y: 200 }, menu: small, prefer: 'above' as const }
  expect(place({ ...high, menu: large, keep: place(high) })).toMatchObject({ above: false, originX: 'left' })
})
