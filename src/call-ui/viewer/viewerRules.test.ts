import { expect, test } from 'vitest'
import { pinchFollow, pinchStep, viewerShouldDismiss, zoomFrom } from './viewerRules'

const SCREEN = [360, 780] as const

test('the picture first covers its tile, or lies whole in it', () => {
  const tile = { x: 12, y: 100, w: 160, h: 160 }
  expect(zoomFrom(tile, ...SCREEN, 0.5, true)).toMatchObject({ scale: 160 / 360, x: -88, y: -210 })
  expect(zoomFrom(tile, ...SCREEN, 0.5, false).scale).toBeCloseTo(160 / 720)
  expect(zoomFrom({ ...tile, w: 0, h: 0 }, ...SCREEN, 0, true).scale).toBe(0.05)
})

test('the point under the fingers stays under them', () => {
  const start = { s: 2, x: 30, y: -40, fx: 100, fy: 200, k: 1 }
  const pointAt = (zoom: { s: number; x: number; y: number }, fx: number, fy: number) => [
    (fx - SCREEN[0] / 2 - zoom.x) / zoom.s,
    (fy - SCREEN[1] / 2 - zoom.y) / zoom.s,
  ]
  const before = pointAt(start, 100, 200)
  const pinched = pinchFollow(start, 140, 260, 1.5, ...SCREEN)
  expect(pinched.s).toBe(3)
  expect(pointAt(pinched, 140, 260)).toEqual(before)
  expect(pinchFollow(start, 140, 260, 9, ...SCREEN).s).toBe(5)
  expect(pointAt(pinchStep(start, 100, 200, 2, ...SCREEN), 100, 200)).toEqual(before)
})

test.each([
  [130, 0, false],
  [-131, 0, true],
  [0, 1000, false],
  [0, -1001, true],
])('let go after %i px at %i px/s: away is %s', (travel, velocity, away) => {
  expect(viewerShouldDismiss(travel, velocity, 780)).toBe(away)
})
