/*
 * Writes PNG files by hand: a drawing function fills raw rows, and `pngOf` compresses them and
 * wraps them in chunks. Colours travel as `Rgb`, which may hold fractions until they are written
 * as bytes.
 */
import { crc32, deflateSync } from 'node:zlib'

export type Rgb = readonly [number, number, number]

/** Draws a PNG picture, asking for the colour of each point; x and y run from 0 to 1. */
export function drawPng(width: number, height: number, colorAt: (x: number, y: number) => Rgb): Buffer {
  // Each row starts with one filter byte; it stays 0, no filter, from `alloc`.
  const stride = width * 3 + 1
  const rows = Buffer.alloc(stride * height)
  for (let row = 0; row < height; row += 1) {
    for (let column = 0; column < width; column += 1) {
      const [red, green, blue] = colorAt(column / width, row / height)
      const at = row * stride + 1 + column * 3
      rows[at] = red
      rows[at + 1] = green
      rows[at + 2] = blue
    }
  }
  return pngOf(width, height, [8, 2], rows)
}

/** A white PNG of any size: one bit a point makes it light. */
export function blankPng(width: number, height: number): Buffer {
  // Ten points need two bytes, plus the filter byte: 3.
  const stride = Math.ceil(width / 8) + 1
  const rows = Buffer.alloc(stride * height, 0xff)
  // The fill also set the filter bytes, and 0xff is no valid filter, so they go back to 0.
  for (let row = 0; row < height; row += 1) rows[row * stride] = 0
  return pngOf(width, height, [1, 0], rows)
}

function pngOf(width: number, height: number, depthAndColours: [number, number], rows: Buffer): Buffer {
  // The last three bytes stay 0: standard compression and filtering, no interlacing.
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set(depthAndColours, 8)
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows, { level: 3 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

export function mix(one: Rgb, other: Rgb, share: number): Rgb {
  // Held between 0 and 1, so callers may pass a share that overshoots.
  const part = Math.min(1, Math.max(0, share))
  const channel = (index: 0 | 1 | 2) => one[index] + (other[index] - one[index]) * part
  return [channel(0), channel(1), channel(2)]
}

function chunk(type: string, data: Buffer): Buffer {
  const length = Buffer.alloc(4)
  length.writeUInt32BE(data.length)
  const body = Buffer.concat([Buffer.from(type), data])
  const check = Buffer.alloc(4)
  // The checksum covers the type and the data but not the length.
  check.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, check])
}
