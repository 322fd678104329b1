import { expect, it } from 'vitest'
import {
  dismissBackdrop,
  dismissShrink,
  doubleTapTarget,
  fitContain,
  frameAt,
  rectOnScreen,
  settleZoom,
  shouldDismissMedia,
} from './mediaGeometry'

const W = 400
const H = 800
const FIT = { x: 0, y: 200, width: 400, height: 400 }

it.each([
  [1000, 500, { x: 0, y: 300, width: 400, height: 200 }],
  [100, 100, FIT],
  [0, 500, { x: 0, y: 0, width: 400, height: 800 }],
])('fits a picture of %d by %d into the layer', (width, height, rect) => {
  expect(fitContain(width, height, W, H)).toEqual(rect)
})

it.each([
  [140, 0, true],
  [-140, 0, true],
  [133, 0, false],
  [0, 1200, true],
  [0, -1200, true],
  [0, 900, false],
  [150, -600, false],
  [150, 1100, true],
  [150, -1100, false],
])('a swipe of %d let go at %d px/s throws the picture away: %s', (dy, vy, thrown) => {
  expect(shouldDismissMedia(dy, vy, H)).toBe(thrown)
})

it('shrinks and uncovers with the way of a swipe, up to a limit', () => {
  expect([dismissShrink(-267, H), dismissShrink(700, H), dismissShrink(9, 0)]).toEqual([0.85, 0.85, 1])
  expect([dismissBackdrop(320, H), dismissBackdrop(9, 0)]).toEqual([0.35, 1])
})

it('comes to rest within its limits after a pinch', () => {
  const pan = { x: 100, y: 0 }
  expect(settleZoom(5, pan, { x: 50, y: 0 }, FIT, W, H)).toEqual({ z: 4, x: 90, y: 0 })
  expect(settleZoom(0.7, pan, pan, FIT, W, H)).toEqual({ z: 1, x: 0, y: 0 })
})

it('zooms to the tapped point, and back from any zoom', () => {
  const tap = { x: 100, y: -50 }
  expect(doubleTapTarget(tap, 1.01, FIT, W, H)).toEqual({ z: 2.5, x: -150, y: 75 })
  expect(doubleTapTarget(tap, 1.5, FIT, W, H)).toEqual({ z: 1, x: 0, y: 0 })
})

it('begins a flight exactly on the thumbnail and ends it at the fitted size', () => {
  const source = { x: 10, y: 20, width: 100, height: 100, radius: 12 }
  const frame = (p: number) => frameAt(p, source, FIT, W, H, 1, { x: 0, y: 0 }, 0)
  expect(frame(0)).toEqual({ tx: -140, ty: -330, sx: 0.25, sy: 0.25, ix: 1, iy: 1, radius: 48 })
  expect(frame(1)).toEqual({ tx: 0, ty: 0, sx: 1, sy: 1, ix: 1, iy: 1, radius: 0 })
})

it('flies back only to a thumbnail of which more than half shows', () => {
  const at = (x: number, width = 100) => rectOnScreen({ x, y: 0, width, height: 100 }, W, H)
  expect([at(-40), at(-50), at(0, 0), rectOnScreen(null, W, H)]).toEqual([true, false, false, false])
})
