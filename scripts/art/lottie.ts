/** The few pieces of the Lottie format that the logo needs. */

export type Vector = readonly number[]

type Ease = 'linear' | 'in' | 'out' | 'inOut' | 'rise' | 'fall' | 'hold'

/** [frame, value, easing towards the next key] */
export type Key = readonly [frame: number, value: number | Vector, ease?: Ease]

const EASES = {
  linear: [0.167, 0.167, 0.833, 0.833],
  in: [0.5, 0, 0.9, 0.6],
  out: [0.1, 0.4, 0.4, 1],
  inOut: [0.4, 0, 0.6, 1],
  // As gravity has it.
  rise: [0.333, 0.667, 0.667, 1],
  fall: [0.333, 0, 0.667, 0.333],
} as const

const round = (value: number) => Math.round(value * 1000) / 1000
const listed = (value: number | Vector): number[] => [value].flat().map(round)

export const still = (value: number | Vector) => ({
  a: 0,
  k: typeof value === 'number' ? round(value) : listed(value),
})

export function moving(keys: readonly Key[]) {
  return {
    a: 1,
    k: keys.map(([t, value, ease = 'inOut'], index) => {
      const key = { t, s: listed(value) }
      if (index === keys.length - 1) return key
      if (ease === 'hold') return { ...key, h: 1 }
      const [ox, oy, ix, iy] = EASES[ease]
      return { ...key, o: { x: [ox], y: [oy] }, i: { x: [ix], y: [iy] } }
    }),
  }
}

type Animated = number | Vector | readonly Key[]

const isKeys = (value: Animated): value is readonly Key[] => Array.isArray(value) && Array.isArray(value[0])
export const animated = (value: Animated) => (isKeys(value) ? moving(value) : still(value))

export interface Transform {
  /** Position, anchor, scale in percent, rotation in degrees and opacity in percent. */
  p?: Animated
  a?: Vector
  s?: Animated
  r?: Animated
  o?: Animated
}

export const transform = ({ p = [0, 0], a = [0, 0], s = [100, 100], r = 0, o = 100 }: Transform) => ({
  p: animated(p),
  a: still(a),
  s: animated(s),
  r: animated(r),
  o: animated(o),
})

export type Shape = Record<string, unknown>

/** The first shape lies on top. */
export const group = (name: string, shapes: Shape[], place: Transform = {}): Shape => ({
  ty: 'gr',
  nm: name,
  it: [...shapes, { ty: 'tr', ...transform(place), sk: still(0), sa: still(0) }],
})

interface Outline {
  v: number[][]
  i: number[][]
  o: number[][]
  c: boolean
}

/** The subpaths of an SVG outline written with absolute M, L, H, V, C and Z. */
export function path(d: string): Shape[] {
  const outlines: Outline[] = []
  let at: [number, number] = [0, 0]
  const corner = (outline: Outline | undefined, point: [number, number], out = [0, 0], into = [0, 0]) => {
    if (!outline) throw new Error('an outline begins with M')
    const before = outline.o.length - 1
    if (before >= 0) outline.o[before] = out.map(round)
    outline.v.push(point.map(round))
    outline.i.push(into.map(round))
    outline.o.push([0, 0])
    at = point
  }
  for (const [, command = '', rest = ''] of d.matchAll(/([MLHVCZ])([^MLHVCZ]*)/g)) {
    const n = [...rest.matchAll(/-?\d*\.?\d+/g)].map(Number)
    const outline = outlines.at(-1)
    const [a = 0, b = 0] = n
    if (command === 'Z' && outline) outline.c = true
    if (command === 'M') {
      outlines.push({ v: [], i: [], o: [], c: false })
      corner(outlines.at(-1), [a, b])
    }
    if (command === 'L') for (let k = 0; k < n.length; k += 2) corner(outline, [n[k] ?? 0, n[k + 1] ?? 0])
    if (command === 'H') corner(outline, [a, at[1]])
    if (command === 'V') corner(outline, [at[0], a])
    if (command === 'C')
      for (let k = 0; k < n.length; k += 6) {
        const [x1 = 0, y1 = 0, x2 = 0, y2 = 0, x = 0, y = 0] = n.slice(k, k + 6)
        corner(outline, [x, y], [x1 - at[0], y1 - at[1]], [x2 - x, y2 - y])
      }
  }
  return outlines.map((outline) => ({ ty: 'sh', ks: { a: 0, k: outline } }))
}

export const ellipse = (width: number, height = width, at: Vector = [0, 0]): Shape => ({
  ty: 'el',
  s: still([width, height]),
  p: still(at),
})

export const panel = (width: number, height: number, radius: number, at: Vector = [0, 0]): Shape => ({
  ty: 'rc',
  s: still([width, height]),
  p: still(at),
  r: still(radius),
})

const rgb = (hex: string) => [1, 3, 5].map((from) => round(parseInt(hex.slice(from, from + 2), 16) / 255))

export const fill = (color: string, opacity: Animated = 100): Shape => ({
  ty: 'fl',
  c: still([...rgb(color), 1]),
  o: animated(opacity),
  r: 1,
})

export const stroke = (color: string, width: Animated, opacity: Animated = 100): Shape => ({
  ty: 'st',
  c: still([...rgb(color), 1]),
  o: animated(opacity),
  w: animated(width),
  lc: 2,
  lj: 2,
})

export interface Stop {
  offset: number
  color: string
  opacity?: number
}

interface Gradient {
  stops: readonly Stop[]
  from: Vector
  to: Vector
  radial?: boolean
}

const gradient = ({ stops, from, to, radial }: Gradient) => ({
  g: {
    p: stops.length,
    k: still([
      ...stops.flatMap(({ offset, color }) => [offset, ...rgb(color)]),
      ...stops.flatMap(({ offset, opacity = 1 }) => [offset, opacity]),
    ]),
  },
  s: still(from),
  e: still(to),
  t: radial ? 2 : 1,
})

export const gradientFill = (colors: Gradient, opacity: Animated = 100): Shape => ({
  ty: 'gf',
  o: animated(opacity),
  r: 1,
  ...gradient(colors),
})

export const gradientStroke = (colors: Gradient, width: number): Shape => ({
  ty: 'gs',
  o: still(100),
  w: still(width),
  lc: 2,
  lj: 2,
  ...gradient(colors),
})
