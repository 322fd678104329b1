/*
 * Builds tags and sound frames byte by byte and checks what the parsers make of them, first each
 * parser alone and then `readMp3Tags` against a small in-memory server. The server notes the
 * ranges asked for, so the tests fix how much is fetched and in what order, as well as what is
 * found. The last group feeds in damaged and cut-off files, where the parsers must not throw and a
 * length must stay plausible.
 */
import { describe, expect, it } from 'vitest'
import { song } from '../../../service/seed/song'
import { id3v2TagLength, parseId3v1, parseId3v2 } from './id3'
import { mp3DurationFromFrames, readMpegHeader } from './mpegFrames'
import { type FetchRange, readMp3Tags } from './readMp3Tags'

const latin = (text: string) => [...Buffer.from(text, 'latin1')]
const utf8 = (text: string) => [...Buffer.from(text)]
const utf16 = (text: string) => [...Buffer.from(text, 'utf16le')]
/** "آهنگ" in Windows-1256. */
const AHANG = [0xc2, 0xe5, 0xe4, 0x90]

/**
 * Writes a number with its highest byte first. A size of -1 becomes 0xff in every byte, which the
 * frame that claims 4 GB relies on.
 */
const big = (size: number, bytes: number) =>
  Array.from({ length: bytes }, (_, at) => (size >> (8 * (bytes - 1 - at))) & 255)

interface FrameOptions {
  flags?: number
  size?: number
}

/**
 * `size` replaces the true length in the header, to build a frame that lies about itself. Version
 * 2 has three-byte sizes and no flags; for the others only the second flag byte can be set.
 */
function frame(version: number, id: string, data: number[], { flags = 0, size }: FrameOptions = {}) {
  const length = big(size ?? data.length, version === 2 ? 3 : 4)
  return [...latin(id), ...length, ...(version === 2 ? [] : [0, flags]), ...data]
}

function tag(version: number, frames: number[], { flags = 0, size = frames.length } = {}): number[] {
  // Seven bits go into each byte, so 300 is written as 0, 0, 2, 44.
  const safe = [21, 14, 7, 0].map((shift) => (size >> shift) & 127)
  return [...latin('ID3'), version, 0, flags, ...safe, ...frames]
}

const read = (...parts: number[][]) => parseId3v2(Uint8Array.from(parts.flat()))

describe('the title of an ID3v2 tag', () => {
  it.each([
    ['Latin-1', [0, ...latin('Café noir')], 'Café noir'],
    ['the Arabic code page that claims to be Latin-1', [0, ...AHANG], 'آهنگ'],
    ['UTF-8 that claims to be Latin-1', [0, ...utf8('آهنگ')], 'آهنگ'],
    ['UTF-16 with its mark', [1, 0xff, 0xfe, ...utf16('شب')], 'شب'],
    ['UTF-16 without a mark', [1, ...utf16('شب')], 'شب'],
    ['big-endian UTF-16', [1, 0xfe, 0xff, 0x06, 0x34, 0x06, 0x28], 'شب'],
    ['UTF-8', [3, ...utf8('Sky 🌌')], 'Sky 🌌'],
    ['UTF-8 cut within a letter', [3, 0x41, 0xe2, 0x82], 'Aâ\u0082'],
    ['two values', [3, ...latin('One\0Two\0')], 'One / Two'],
    ['marks that would turn the line', [3, ...utf8('\u202eevil\u202c  \u200fname')], 'evil name'],
  ])('is read from %s', (_, data, title) => {
    // The first byte of the data names the encoding. The same data goes through the longer and the
    // shorter frame header and must give the same title.
    expect(read(tag(3, frame(3, 'TIT2', data)))?.title).toBe(title)
    expect(read(tag(2, frame(2, 'TT2', data)))?.title).toBe(title)
  })
})

it('takes the album artist only where no artist stands, and the last of two titles', () => {
  const text = (id: string, value: string) => frame(4, id, [3, ...utf8(value)])
  const both = [...text('TPE1', 'Singer'), ...text('TPE2', 'Band')]
  expect(read(tag(4, both))?.artist).toBe('Singer')
  expect(read(tag(4, text('TPE2', 'Band')))?.artist).toBe('Band')
  expect(read(tag(4, [...text('TIT2', 'Old'), ...text('TIT2', 'New')]))?.title).toBe('New')
  expect(read(tag(4, text('TLEN', ' 90000 ms')))?.durationSec).toBe(90)
})

it('passes over compressed frames and takes out unsynchronisation', () => {
  // In version 3 the flag 0x80 marks compression. The frame is skipped by its size, so the title
  // behind it is still found.
  const hidden = frame(3, 'TPE1', [3, 1, 2], { flags: 0x80 })
  expect(read(tag(3, [...hidden, ...frame(3, 'TIT2', [3, 65])]))).toMatchObject({ title: 'A' })
  // Flag 2 marks this one frame as unsynchronised. Taking out the zero after 0xff leaves ff fe 41
  // 00, which is the byte order mark and "A" in UTF-16.
  const unsynced = frame(4, 'TIT2', [1, 0xff, 0x00, 0xfe, 65, 0], { flags: 2 })
  expect(read(tag(4, unsynced))?.title).toBe('A')
})

/**
 * A header for MPEG-1 layer 3, 128 kbit/s, 44100 Hz and one channel, which makes each frame 417
 * bytes long.
 */
const FRAME = [0xff, 0xfb, 0x90, 0xc0]
const sound = (frames: number, first: number[] = []) => {
  const bytes = new Uint8Array(417 * frames)
  for (let at = 0; at < bytes.length; at += 417) bytes.set(FRAME, at)
  // With one channel, the side information takes 17 bytes after the four of the header, so the
  // encoder's block is looked for here.
  bytes.set(first, 4 + 17)
  return bytes
}

describe('the length of the sound', () => {
  // The count wins over the size: 1000 * 1152 / 44100 = 26.12. By bitrate, 160000 bytes * 8 /
  // 128000 = 10 seconds. The false start has no header 417 bytes on, so it is passed over and its
  // 4 bytes are taken off the size. In the noise, each 0xff header has a bitrate index that is not
  // allowed.
  it.each([
    ['the frames that Xing counts', sound(3, [...latin('Xing'), 0, 0, 0, 1, ...big(1000, 4)]), 9999, 26.12],
    ['the bitrate', sound(3), 160_000, 10],
    ['the bitrate after a false start', Uint8Array.from([0xff, 0xfb, 0x90, 0, ...sound(3)]), 160_004, 10],
    ['nothing without a size', sound(3), null, null],
    ['nothing but noise', new Uint8Array(9000).fill(0xff), 9000, null],
  ])('comes from %s', (_, bytes, size, seconds) => {
    const found = mp3DurationFromFrames(bytes, size)
    expect(found && Math.round(found * 100) / 100).toBe(seconds)
  })
})

/** A server that holds one file and knows ranges. */
function served(file: Uint8Array) {
  const asked: string[] = []
  const fetchRange: FetchRange = async (_url, range) => {
    asked.push(range)
    const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? []
    // The end of a range is inclusive, hence the + 1. A range without a start, such as
    // "bytes=-128", means the last bytes of the file.
    const bytes = from ? file.slice(Number(from), Number(to) + 1) : file.slice(-Number(to))
    return bytes.length > 0 ? { bytes, total: file.length } : null
  }
  return { asked, fetchRange }
}

it('reads a song by a few small parts', async () => {
  const file = song(30, { title: 'مرغ سحر', artist: 'شیدا' })
  const { asked, fetchRange } = served(file)
  const tags = await readMp3Tags('x', null, fetchRange)
  expect(tags).toMatchObject({ title: 'مرغ سحر', artist: 'شیدا' })
  expect(tags?.durationSec).toBeCloseTo(30, 0)
  // Tag and first sound frames fit in the first 16384 bytes, so one request is enough.
  expect(asked).toEqual(['bytes=0-16383'])
})

it('fetches the rest of a tag that begins with a cover, and the old tag at the end', async () => {
  // At 40,000 bytes the cover reaches far beyond the first request and pushes the title out of it.
  const cover = frame(
    3,
    'APIC',
    Array.from({ length: 40_000 }, () => 7),
  )
  const front = tag(3, [...cover, ...frame(3, 'TIT2', [3, ...utf8('Behind the cover')])])
  const old = Buffer.alloc(128)
  old.write('TAGOld title', 'latin1')
  // The old tag holds its title at byte 3 and its artist at 33; the zeros around them end the
  // fields.
  old.write('Old artist', 33, 'latin1')
  const { asked, fetchRange } = served(Uint8Array.from([...front, ...sound(20), ...old]))
  expect(await readMp3Tags('x', null, fetchRange)).toMatchObject({
    title: 'Behind the cover',
    artist: 'Old artist',
  })
  const end = front.length
  // First the usual opening part, then the rest of the tag, then 4096 bytes of sound for the
  // length, and last the 128 bytes of the old tag, as the artist is still missing. The title found
  // in front is kept over the old one.
  expect(asked).toEqual([
    'bytes=0-16383',
    `bytes=16384-${end - 1}`,
    `bytes=${end}-${end + 4095}`,
    'bytes=-128',
  ])
})

describe('a damaged file', () => {
  const title = frame(3, 'TIT2', [3, ...utf8('Still here')])
  // Computed from the position, so each run sees the same bytes.
  const noise = Uint8Array.from({ length: 40_000 }, (_, at) => (at * 7919 + (at >> 3) * 31) & 255)
  // The object holds the fields that must be found in spite of the damage.
  const files: [string, number[] | Uint8Array, object][] = [
    ['nothing but one byte', [0xff], {}],
    ['a tag of ten bytes', latin('ID3\x04\0\0\0\0\0\0'), {}],
    ['a tag that claims 256 MB', tag(3, title, { size: 0xfffffff }), { title: 'Still here' }],
    [
      'a frame that claims 4 GB',
      tag(3, [...title, ...frame(3, 'TPE1', [3, 65], { size: -1 })]),
      { title: 'Still here' },
    ],
    ['an extended header without an end', tag(3, [0xff, 0xff, 0xff, 0xff, ...title], { flags: 0x40 }), {}],
    ['a length that no number holds', tag(3, frame(3, 'TLEN', [3, ...latin('9'.repeat(400))])), {}],
    ['frames of no text', tag(4, [...frame(4, 'TIT2', []), ...frame(4, 'TPE1', [1, 0xff])]), {}],
    ['noise', noise, {}],
    ['noise behind a tag', [...tag(4, []), ...noise], {}],
  ]
  it.each(files)('breaks nothing: %s', async (_, bytes, found) => {
    const { fetchRange } = served(Uint8Array.from(bytes))
    const tags = await readMp3Tags('x', 1, fetchRange)
    expect(tags).toMatchObject(found)
    // A missing length counts as 1 and passes; one that was found must lie between zero and a day.
    expect(tags?.durationSec ?? 1).toSatisfy((sec: number) => sec > 0 && sec < 86_400)
  })

  it('may end after any byte', () => {
    // The title frame was built for version 3 but fits here too, since a size below 128 is written
    // the same in both versions.
    const whole = [...tag(4, [...title, ...frame(4, 'TPE1', [1, ...utf16('Singer')])]), ...sound(1)]
    for (let end = 0; end < whole.length; end += 1) {
      const bytes = Uint8Array.from(whole.slice(0, end))
      expect(() => [
        id3v2TagLength(bytes),
        parseId3v2(bytes),
        parseId3v1(bytes),
        readMpegHeader(bytes, end - 4),
        mp3DurationFromFrames(bytes, end),
      ]).not.toThrow()
    }
  })
})
