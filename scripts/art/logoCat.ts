import * as cat from '../../src/auth/mascot/mascotArt'
import {
  ellipse,
  fill,
  gradientFill,
  group,
  type Key,
  path,
  type Shape,
  stroke,
  type Transform,
} from './lottie'

const HEAD_BOX = { x: 246, y: 261, width: 758, height: 722 }
/** Between the cat's feet: it stands, squashes and turns on this point. */
export const FEET = [625, 983] as const
export const CAT_UNITS = HEAD_BOX.width

const eye = (at: { x: number; y: number }, blink: readonly Key[]): Shape =>
  group(
    'eye',
    [
      ...cat.GLINTS.map(({ x, y, r, opacity }) =>
        group('light', [ellipse(2 * r, 2 * r, [x, y]), fill('#ffffff', opacity * 100)]),
      ),
      group('ball', [ellipse(2 * cat.EYE_RADIUS), fill(cat.INK)]),
    ],
    { p: [at.x, at.y], s: blink },
  )

const cheek = (at: { x: number; y: number }): Shape =>
  group('cheek', [
    ellipse(2 * cat.CHEEK.rx, 2 * cat.CHEEK.ry, [at.x, at.y]),
    fill(cat.CHEEK.color, cat.CHEEK.opacity * 100),
  ])

/** The cat of the sign-in screens as one group, standing on its feet. */
export function catShape(blink: readonly Key[], place: Transform): Shape {
  const { x, y, width, height } = HEAD_BOX
  return group(
    'cat',
    [
      eye(cat.EYE_L, blink),
      eye(cat.EYE_R, blink),
      group('nose', [...path(cat.NOSE_D), fill(cat.INK)]),
      group('mouth', [...path(cat.MOUTH_D), stroke(cat.INK, cat.MOUTH_WIDTH)]),
      group('whiskers', [...path(cat.WHISKERS_D), stroke(cat.WHISKER.color, cat.WHISKER.width)]),
      cheek(cat.CHEEK_L),
      cheek(cat.CHEEK_R),
      group('ears', [...path(cat.EARS_D), fill(cat.EAR.color, cat.EAR.opacity * 100)]),
      group('head', [
        ...path(cat.HEAD_D),
        gradientFill({ stops: cat.FACE_STOPS, from: [x, y], to: [x + 0.7 * width, y + height] }),
      ]),
      group('glow', [
        ellipse(1150, 1080, [625, 640]),
        gradientFill({
          stops: [
            { offset: 0, color: '#7c4dff', opacity: 0.42 },
            { offset: 0.6, color: '#7c4dff', opacity: 0.16 },
            { offset: 1, color: '#7c4dff', opacity: 0 },
          ],
          from: [625, 640],
          to: [1200, 640],
          radial: true,
        }),
      ]),
    ],
    { a: FEET, ...place },
  )
}
