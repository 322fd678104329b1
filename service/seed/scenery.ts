/*
 * Computes pictures from a number alone, so the same number gives the same picture. The number
 * chooses a palette and shifts the sun and the hills; `drawPng` then asks for a colour point by
 * point.
 */
import { drawPng, mix, type Rgb } from './png'

/**
 * The hills run from the farthest row to the nearest.
 */
interface Palette {
  sky: [Rgb, Rgb]
  sun: Rgb
  hills: Rgb[]
}

const PALETTES: Palette[] = [
  {
    sky: [
      [38, 48, 92],
      [244, 162, 120],
    ],
    sun: [255, 226, 180],
    hills: [
      [150, 96, 120],
      [92, 66, 104],
      [44, 38, 72],
    ],
  },
  {
    sky: [
      [96, 170, 214],
      [222, 240, 244],
    ],
    sun: [255, 255, 246],
    hills: [
      [140, 184, 168],
      [84, 142, 122],
      [38, 92, 82],
    ],
  },
  {
    sky: [
      [24, 26, 58],
      [84, 74, 140],
    ],
    sun: [236, 236, 250],
    hills: [
      [58, 60, 112],
      [38, 40, 84],
      [20, 22, 52],
    ],
  },
  {
    sky: [
      [242, 196, 120],
      [250, 232, 196],
    ],
    sun: [255, 250, 226],
    hills: [
      [222, 156, 96],
      [190, 112, 74],
      [126, 70, 56],
    ],
  },
  {
    sky: [
      [120, 196, 196],
      [246, 224, 206],
    ],
    sun: [255, 244, 220],
    hills: [
      [112, 170, 178],
      [66, 122, 142],
      [34, 74, 100],
    ],
  },
]

/** A quiet landscape: sky, a low sun and three rows of hills. */
export function landscape(number: number, width = 640, height = 480): Buffer {
  // Numbers past the end wrap round: 7 takes the palette at place 2.
  const { sky, sun, hills } = PALETTES[number % PALETTES.length] ?? PALETTES[0]!
  const ratio = width / height
  // The sun stays between 0.2 and 0.8 across and 0.3 and 0.45 down; number 2 puts it at 0.34 and
  // 0.41.
  const sunX = 0.2 + ((number * 0.37) % 0.6)
  const sunY = 0.3 + ((number * 0.13) % 0.15)
  const ridges = hills.map((color, row) => ({
    color,
    heights: ridge(number * 3 + row, 0.55 + row * 0.14, width),
  }))
  return drawPng(width, height, (x, y) => {
    // y grows downwards, so a point below a ridge lies in that hill. Searching from the end lets
    // the nearest row cover those behind.
    const front = ridges.findLast(({ heights }) => y > (heights[Math.round(x * width)] ?? 1))
    if (front) return front.color
    // Without the ratio the sun would be an oval on a wide picture.
    const distance = Math.hypot((x - sunX) * ratio, y - sunY)
    const back = mix(sky[0], sky[1], y * 1.5)
    // The glow fades until the share reaches 1, about 0.41 away; beyond that the sky is plain.
    return distance < 0.07 ? sun : mix(sun, back, 0.55 + distance * 1.1)
  })
}

/** A picture for a person or group: two colours that run into each other. */
export function swatch(number: number): Buffer {
  const { sky, hills } = PALETTES[number % PALETTES.length] ?? PALETTES[0]!
  const [from, to] = number % 2 ? [sky[0], hills[0] ?? sky[1]] : [hills[1] ?? sky[0], sky[1]]
  return drawPng(160, 160, (x, y) => {
    const ring = Math.hypot(x - 0.7, y - 0.25)
    // Inside the circle the second colour stands pure.
    return mix(from, to, ring < 0.28 ? 1 : (x + y) / 2)
  })
}

function ridge(seed: number, base: number, width: number): number[] {
  return Array.from({ length: width + 1 }, (_, column) => {
    const x = column / width
    // The two waves together stay within 0.073 of the base.
    const waves = Math.sin(x * 5 + seed * 1.7) * 0.055 + Math.sin(x * 13 + seed * 2.9) * 0.018
    return base + waves
  })
}
