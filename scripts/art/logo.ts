import { writeFileSync } from 'node:fs'
import { LOGO } from '../../src/ui/opening/bootSplashRules'
import { colors } from '../../src/ui/theme'
import { CAT_UNITS, catShape } from './logoCat'
import {
  ellipse,
  fill,
  gradientFill,
  gradientStroke,
  group,
  type Key,
  panel,
  path,
  type Shape,
  stroke,
  transform,
  type Transform,
  type Vector,
} from './lottie'

const [, LOOP_FROM] = LOGO.intro
const [, END] = LOGO.loop
const GOLD = '#ffd166'
const LAVENDER = '#a79bff'

/** Letters are strokes about the middle of their foot; `top` is where the cat lands. */
const BASELINE = 300
const STROKE = 30
const X_TOP = -91
const TALL_TOP = -135
const LETTERS = [
  { name: 'T', x: 205, d: 'M-44-120H44M0-120V0', top: TALL_TOP, at: 0, lands: 30, color: colors.accent },
  {
    name: 'a',
    x: 321,
    d: 'M38-38C38-17 21 0 0 0C-21 0-38-17-38-38C-38-59-21-76 0-76C21-76 38-59 38-38M38-76V0',
    top: X_TOP,
    at: 0,
    lands: 44,
    color: colors.pink,
  },
  { name: 'v', x: 439, d: 'M-37-76L0 0L37-76', top: X_TOP, at: 0, lands: 58, color: GOLD },
  { name: 'i', x: 527, d: 'M0-76V0', top: X_TOP, at: 0, lands: 72, color: LAVENDER },
  {
    name: 'k',
    x: 609,
    d: 'M-26-120V0M28-76L-24-32M-4-48L30 0',
    top: TALL_TOP,
    at: -26,
    lands: 90,
    color: colors.accent,
  },
] as const
type Letter = (typeof LETTERS)[number]

const landing = ({ x, at, top }: Letter): [number, number] => [x + at, BASELINE + top]
const last = LETTERS[4]
const BURST = landing(last)

const SQUASHED = 80
/** How far a letter's top gives way under the cat. */
const give = ({ top }: Letter) => (-top * (100 - SQUASHED)) / 100

/** Springs up just before the cat comes, gives way under it and settles. */
const letterMotion = ({ x, lands }: Letter): Transform => ({
  p: [x, BASELINE],
  s: [
    [lands - 10, [0, 0], 'out'],
    [lands - 3, [104, 112], 'inOut'],
    [lands, [100, 100], 'out'],
    [lands + 3, [110, SQUASHED], 'inOut'],
    [lands + 9, [95, 108], 'inOut'],
    [lands + 15, [102, 97], 'inOut'],
    [lands + 20, [100, 100]],
  ],
})

const wordFill = {
  stops: [
    { offset: 0, color: '#ffffff' },
    { offset: 1, color: '#cfc2ff' },
  ],
  from: [0, -130],
  to: [0, 10],
}

const CAT_DOT =
  'M-21-23C-19-26-16-25-14-23L-7-16H7L14-23C16-25 19-26 21-23C23-16 24-8 24-1C24 13 13 21 0 21C-13 21-24 13-24-1C-24-8-23-16-21-23Z'

/** The cat takes the place of the dot; once it has gone on, its likeness stays there. */
const DOT: Transform = {
  p: [LETTERS[3].x, BASELINE - 121],
  s: [
    [83, [0, 0], 'out'],
    [89, [118, 118], 'inOut'],
    [95, [96, 96]],
  ],
}

const wordMark = (): Shape[] => [
  group('dot', [...path(CAT_DOT), fill(colors.accent)], DOT),
  ...LETTERS.map((letter) =>
    group(letter.name, [...path(letter.d), gradientStroke(wordFill, STROKE)], letterMotion(letter)),
  ),
]

/** The letters once more, lower and dark: it makes them thick enough to be jumped on. */
const wordDepth = (): Shape[] =>
  LETTERS.map((letter) =>
    group(letter.name, [...path(letter.d), stroke(colors.indigo, STROKE)], letterMotion(letter)),
  )

const HOP_SCALE = 30
const START: Vector = [400, 376]
const TAKES_OFF = [34, 48, 62, 79]

/** Along the tops of the letters, from the place where the native splash shows the cat. */
function catPath() {
  const stays = LETTERS.slice(0, 4).flatMap((letter, index): Key[] => {
    const [x, y] = landing(letter)
    const takesOff = TAKES_OFF[index] ?? 0
    return [
      [letter.lands, [x, y], 'out'],
      [letter.lands + 3, [x, y + give(letter)], 'inOut'],
      [takesOff, [x, y], 'linear'],
    ]
  })
  return transform({
    p: [[15, START, 'inOut'], ...stays, [90, BURST]],
    s: [
      [15, [100, 100], 'inOut'],
      [29, [HOP_SCALE, HOP_SCALE], 'hold'],
      [90, [HOP_SCALE, HOP_SCALE], 'in'],
      [93, [0, 0]],
    ],
  })
}

const CAT_SCALE = (LOGO.catW / CAT_UNITS) * 100
const scaled = (x: number, y: number): Vector => [(CAT_SCALE * x) / 100, (CAT_SCALE * y) / 100]

function catMotion(): Transform {
  const squash: Key[] = [
    [0, scaled(100, 100), 'inOut'],
    [11, scaled(107, 85), 'inOut'],
    [16, scaled(95, 107), 'out'],
    [26, scaled(97, 106), 'in'],
  ]
  const height: Key[] = [
    [15, [0, 0], 'rise'],
    [22, [0, -34], 'fall'],
  ]
  const tilt: Key[] = [
    [15, 0, 'inOut'],
    [23, -12, 'inOut'],
  ]
  LETTERS.slice(0, 4).forEach(({ lands }, index) => {
    const takesOff = TAKES_OFF[index] ?? 0
    const next = LETTERS[index + 1]?.lands ?? 0
    const highest = (takesOff + next) / 2
    const isLast = index === 3
    squash.push(
      [lands, scaled(96, 106), 'out'],
      [lands + 2, scaled(120, 74), 'inOut'],
      [takesOff + 1, scaled(90, 118), 'out'],
      [next - 3, scaled(98, 104), 'in'],
    )
    height.push(
      [lands, [0, 0], 'hold'],
      [takesOff, [0, 0], 'rise'],
      [highest, [0, isLast ? -300 : -210], 'fall'],
    )
    tilt.push([lands, 0, 'hold'], [takesOff, 0, 'inOut'])
    if (!isLast) tilt.push([highest, 12, 'inOut'])
  })
  height.push([90, [0, 0]])
  squash.push([90, scaled(100, 100)])
  // The last jump is a somersault.
  tilt.push([89, 360])
  return { p: height, s: squash, r: tilt }
}

const BLINK: Key[] = [
  [3, [100, 100], 'inOut'],
  [6, [100, 8], 'inOut'],
  [10, [100, 100]],
]

const catShadow = (): Shape =>
  group(
    'shadow',
    [
      ellipse(250, 34),
      gradientFill({
        stops: [
          { offset: 0, color: '#03040a', opacity: 0.75 },
          { offset: 1, color: '#03040a', opacity: 0 },
        ],
        from: [0, 0],
        to: [125, 0],
        radial: true,
      }),
    ],
    {
      p: [0, 4],
      s: [
        [17, [100, 100], 'out'],
        [23, [45, 45], 'in'],
        [30, [90, 90]],
      ],
      o: [
        [17, 100, 'out'],
        [23, 30, 'in'],
        [30, 70],
      ],
    },
  )

/** One landing, seen as a ring that runs outwards around the cat's feet. */
function ring(letter: Letter): Shape {
  const { lands, color } = letter
  const [x, y] = landing(letter)
  return group(
    'ring',
    [
      ellipse(100, 36),
      stroke(color, [
        [lands, 7, 'out'],
        [lands + 18, 0.5],
      ]),
    ],
    {
      p: [x, y + give(letter)],
      s: [
        [lands - 1, [0, 0], 'hold'],
        [lands, [40, 40], 'out'],
        [lands + 18, [200, 200]],
      ],
      o: [
        [lands, 95, 'in'],
        [lands + 18, 0],
      ],
    },
  )
}

const shockWave = (from: number, size: number, color: string): Shape =>
  group(
    'shock wave',
    [
      ellipse(100),
      stroke(color, [
        [from, 16, 'out'],
        [from + 17, 0.5],
      ]),
    ],
    {
      p: BURST,
      s: [
        [from - 1, [0, 0], 'hold'],
        [from, [12, 12], 'out'],
        [from + 17, [size, size]],
      ],
      o: [
        [from, 100, 'in'],
        [from + 17, 0],
      ],
    },
  )

const STAR = path('M0-20C3-6 6-3 20 0C6 3 3 6 0 20C-3 6-6 3-20 0C-6-3-3-6 0-20Z')
const BURST_COLORS = [colors.accent, colors.pink, GOLD, LAVENDER, '#ffffff']

function particle(index: number): Shape {
  const isStar = index % 2 === 0
  const angle = ((index * 40 - 78) * Math.PI) / 180
  const reach = isStar ? 118 : 84
  const color = BURST_COLORS[index % BURST_COLORS.length] ?? GOLD
  const [x, y] = BURST
  const to = [x + Math.cos(angle) * reach, y + Math.sin(angle) * reach]
  return group(isStar ? 'star' : 'dot', [...(isStar ? STAR : [ellipse(13)]), fill(color)], {
    p: [
      [91, BURST, 'out'],
      [108, to],
    ],
    s: [
      [90, [0, 0], 'hold'],
      [91, [40, 40], 'out'],
      [98, [130, 130], 'in'],
      [108, [0, 0]],
    ],
    r: [
      [91, 0, 'out'],
      [108, isStar ? 140 : 0],
    ],
  })
}

/** Shows once in each loop and is gone at both its ends. */
const twinkle = (at: Vector, from: number, size: number, color: string): Shape =>
  group('twinkle', [...STAR, fill(color)], {
    p: at,
    s: [
      [from, [0, 0], 'out'],
      [from + 12, [size, size], 'in'],
      [from + 28, [0, 0]],
    ],
    r: [
      [from, -20, 'inOut'],
      [from + 28, 40],
    ],
  })

const effects = (): Shape[] => [
  twinkle([166, 122], 130, 105, GOLD),
  twinkle([648, 144], 206, 120, colors.accent),
  twinkle([392, 178], 260, 90, colors.pink),
  ...Array.from({ length: 9 }, (_, index) => particle(index)),
  shockWave(91, 260, '#ffffff'),
  shockWave(93, 170, colors.accent),
  ...LETTERS.slice(0, 4).map((letter) => ring(letter)),
]

const PANEL_HEIGHTS = [130, 190, 260, 200, 310, 330, 220, 280, 190, 140]

/** A voice seen as bars of light, and the light that they stand in. */
function glow(): Shape[] {
  const bars = PANEL_HEIGHTS.map((height, index) => {
    const side = index % 2 === 0 ? colors.indigo : colors.accentDeep
    const beam = {
      stops: [
        { offset: 0, color: side, opacity: 0 },
        { offset: 0.5, color: side, opacity: 0.36 },
        { offset: 1, color: side, opacity: 0 },
      ],
      from: [0, -height / 2],
      to: [0, height / 2],
    }
    const rises = 30 + Math.abs(index - 4.5) * 4
    return group('panel', [panel(30, height, 15), gradientFill(beam)], {
      p: [400 + (index - 4.5) * 56, 240],
      s: [
        [rises, [100, 0], 'out'],
        [rises + 26, [100, 100]],
      ],
    })
  })
  const light = {
    stops: [
      { offset: 0, color: '#6a5cff', opacity: 0.42 },
      { offset: 0.55, color: '#5a4cf0', opacity: 0.14 },
      { offset: 1, color: '#5a4cf0', opacity: 0 },
    ],
    from: [0, 0],
    to: [330, 0],
    radial: true,
  }
  const core = group('core', [ellipse(660, 660), gradientFill(light)], { p: [400, 240], s: [100, 46] })
  return [...bars, core]
}

const BREATH: Key[] = [
  [30, 0, 'out'],
  [70, 100, 'hold'],
  [LOOP_FROM, 100, 'inOut'],
  [200, 70, 'inOut'],
  [END, 100],
]

interface Layer {
  name: string
  shapes?: Shape[]
  place?: Transform
  parent?: number
}

const layer = ({ name, shapes, place = {}, parent }: Layer, index: number) => ({
  ddd: 0,
  ind: index + 1,
  ty: shapes ? 4 : 3,
  nm: name,
  ...(parent ? { parent } : {}),
  sr: 1,
  ks: transform(place),
  ao: 0,
  ...(shapes ? { shapes } : {}),
  ip: 0,
  op: END,
  st: 0,
  bm: 0,
})

const layers: Layer[] = [
  { name: 'path' },
  { name: 'effects', shapes: effects() },
  { name: 'cat', shapes: [catShape(BLINK, catMotion())], parent: 1 },
  { name: 'word mark', shapes: wordMark() },
  { name: 'word mark depth', shapes: wordDepth(), place: { p: [0, 9] } },
  { name: 'shadow', shapes: [catShadow()], parent: 1 },
  { name: 'glow', shapes: glow(), place: { o: BREATH } },
]

const logo = {
  v: '5.12.2',
  fr: LOGO.fps,
  ip: 0,
  op: END,
  w: LOGO.w,
  h: LOGO.h,
  nm: 'Tavik',
  ddd: 0,
  assets: [],
  layers: layers.map((item, index) => ({
    ...layer(item, index),
    ...(item.name === 'path' ? { ks: catPath() } : {}),
  })),
  markers: [
    { tm: 0, cm: 'intro', dr: LOOP_FROM },
    { tm: LOOP_FROM, cm: 'loop', dr: END - LOOP_FROM },
  ],
}

writeFileSync(new URL('../../assets/logo.json', import.meta.url), `${JSON.stringify(logo)}\n`)
