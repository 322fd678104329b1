/*
 * Works out, pixel by pixel, which palette place a hopping face shows, and leaves the encoding to
 * `drawGif`. The palette and the numbers returned by the callback must keep the same order.
 */
import { drawGif } from './gif'
import { mix, type Rgb } from './png'

export interface Mood {
  words: string
  face: Rgb
  /** 1 smiles, -1 is sad. */
  mouth: number
  /** How far it hops, in parts of its size. */
  hop: number
  /** Open eyes, from 0 to 1. */
  eyes: number
}

const FRAMES = 8
/**
 * Places 0 to 64 hold the ground's shades, so ink, face and cheek follow at 65, 66 and 67.
 */
const BACK = 64
const [INK, FACE, CHEEK] = [BACK + 1, BACK + 2, BACK + 3]
const DARK: Rgb = [38, 34, 62]
const WHITE: Rgb = [255, 255, 255]

/** A face in its mood, hopping before a coloured ground or before nothing. */
export function moodGif(
  mood: Mood,
  { width, height, sticker }: { width: number; height: number; sticker: boolean },
): Buffer {
  const { face, mouth, hop, eyes } = mood
  const ground = Array.from({ length: BACK + 1 }, (_, step) =>
    mix(mix(face, DARK, 0.75), face, (step / BACK) * 0.5),
  )
  const palette = [...ground, DARK, face, mix(face, WHITE, 0.45)]
  const radius = Math.min(width, height) * 0.34
  return drawGif(
    { width, height, frames: FRAMES, delayMs: 90, palette, seeThrough: sticker },
    (x, y, frame) => {
      // Frame 8 would equal frame 0, so the loop closes without a jump.
      const swing = Math.sin((frame / FRAMES) * 2 * Math.PI)
      const dx = (x - width / 2 - swing * radius * 0.12) / radius
      const dy = (y - height * 0.52 + Math.abs(swing) * hop * radius) / radius
      const isInside = dx * dx + dy * dy <= 1
      // Place 0 is the see-through one in a sticker.
      if (!isInside) return sticker ? 0 : Math.round((y / height) * BACK)
      const eye = Math.hypot((Math.abs(dx) - 0.34) / 0.11, (dy + 0.2) / (0.04 + 0.13 * eyes))
      // y grows downwards: with `mouth` 1 the middle lies at 0.5 and the ends near 0.38, a smile.
      const curve = 0.38 + mouth * (0.12 - 0.55 * dx * dx)
      const isMouth = Math.abs(dx) < 0.46 && Math.abs(dy - curve) < 0.055
      if (eye < 1 || isMouth) return INK
      return Math.hypot(Math.abs(dx) - 0.6, dy - 0.18) < 0.14 ? CHEEK : FACE
    },
  )
}
