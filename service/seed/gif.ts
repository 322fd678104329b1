import type { Rgb } from './png'

const COLORS = 128
/** After so many pixels a reader's table of sequences would need longer codes. */
const PIXELS_BETWEEN_CLEARS = 120
const CLEAR = COLORS
const END = COLORS + 1

interface GifPlan {
  width: number
  height: number
  frames: number
  delayMs: number
  /** At most 128; the first is see-through where `seeThrough` says so. */
  palette: Rgb[]
  seeThrough: boolean
}

const short = (value: number) => [value & 255, value >> 8]

/** Pixels as they are: every code names one colour and takes one byte. */
function pixelData(pixels: number[]): number[] {
  const codes: number[] = []
  for (let at = 0; at < pixels.length; at += PIXELS_BETWEEN_CLEARS) {
    codes.push(CLEAR, ...pixels.slice(at, at + PIXELS_BETWEEN_CLEARS))
  }
  codes.push(END)
  const blocks: number[] = []
  for (let at = 0; at < codes.length; at += 255) {
    const block = codes.slice(at, at + 255)
    blocks.push(block.length, ...block)
  }
  return [7, ...blocks, 0]
}

/** An endless moving picture; `colorAt` names the place of a pixel's colour in the palette. */
export function drawGif(plan: GifPlan, colorAt: (x: number, y: number, frame: number) => number): Buffer {
  const { width, height, frames, delayMs, palette, seeThrough } = plan
  const table = Array.from({ length: COLORS }, (_, place) => palette[place] ?? [0, 0, 0]).flat()
  const head = [...Buffer.from('GIF89a'), ...short(width), ...short(height), 0xf6, 0, 0, ...table]
  const endless = [0x21, 0xff, 11, ...Buffer.from('NETSCAPE2.0'), 3, 1, 0, 0, 0]
  const parts = [Buffer.from([...head, ...endless])]
  for (let frame = 0; frame < frames; frame += 1) {
    const pixels = Array.from({ length: width * height }, (_, place) =>
      colorAt(place % width, Math.floor(place / width), frame),
    )
    // Each frame wipes the one before.
    const control = [0x21, 0xf9, 4, 0x08 | (seeThrough ? 1 : 0), ...short(Math.round(delayMs / 10)), 0, 0]
    const place = [0x2c, 0, 0, 0, 0, ...short(width), ...short(height), 0]
    parts.push(Buffer.from([...control, ...place, ...pixelData(pixels)]))
  }
  return Buffer.concat([...parts, Buffer.from([0x3b])])
}
