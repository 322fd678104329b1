/*
 * Reads title, artist, album and length from the two kinds of ID3 tag: the one at a file's start
 * and the fixed block at its end. For the first, the header gives the tag's extent, the area
 * behind it is split into frames, and the known text frames are decoded into fields. The bytes may
 * stop anywhere, so the result also says whether more of the tag is worth fetching. Sizes written
 * in the file are claims and are checked against the bytes at hand.
 */
import { cleanTagText, decodeSingleByte, decodeTextFrame } from './tagText'

interface Id3v2 {
  /** Where the audio begins. */
  tagEnd: number
  /** The title or the artist may stand in the part that is not at hand. */
  truncated: boolean
  title?: string
  artist?: string
  album?: string
  durationSec?: number
}

type Found = Omit<Id3v2, 'tagEnd' | 'truncated'> & { albumArtist?: string }

const FRAMES: Record<string, keyof Found> = {
  TIT2: 'title',
  TT2: 'title',
  TPE1: 'artist',
  TP1: 'artist',
  TPE2: 'albumArtist',
  TP2: 'albumArtist',
  TALB: 'album',
  TAL: 'album',
  TLEN: 'durationSec',
  TLE: 'durationSec',
}

const TAG_HEADER = 10
const UNSYNCED = 0x80
const EXTENDED = 0x40
const FOOTED = 0x10

/** `bits` 7 for sizes that leave the highest bit of each byte free. */
function sizeAt(bytes: Uint8Array, at: number, length: number, bits: 7 | 8): number {
  let size = 0
  // Multiplies instead of shifting, because a 32-bit shift would make large sizes negative. With 7
  // bits, 00 00 02 01 is 2 * 128 + 1 = 257. Missing bytes count as 0.
  for (let i = at; i < at + length; i += 1) size = size * 2 ** bits + ((bytes[i] ?? 0) & (2 ** bits - 1))
  return size
}

const asciiAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

const footerLength = (bytes: Uint8Array) => (bytes[3] === 4 && bytes[5]! & FOOTED ? TAG_HEADER : 0)

/** 0 without a tag. */
export function id3v2TagLength(bytes: Uint8Array): number {
  const version = bytes[3] ?? 0
  if (bytes.length < TAG_HEADER || asciiAt(bytes, 0, 3) !== 'ID3' || version < 2 || version > 4) return 0
  // The written size leaves out header and footer, so both are added. The sum can exceed the bytes
  // at hand.
  return TAG_HEADER + sizeAt(bytes, 6, 4, 7) + footerLength(bytes)
}

/** Writers put a zero after each 0xff, so that no player takes a tag for sound. */
export const removeUnsync = (bytes: Uint8Array): Uint8Array =>
  bytes.filter((byte, at) => byte !== 0 || bytes[at - 1] !== 0xff)

interface Frame {
  id: string
  data: Uint8Array
  flags: number
}

/** The frames at hand; `cut` when one reaches beyond them. */
function framesOf(area: Uint8Array, start: number, version: number): { frames: Frame[]; cut: boolean } {
  const idLength = version === 2 ? 3 : 4
  const headerLength = version === 2 ? 6 : 10
  const frames: Frame[] = []
  for (let at = start; at + headerLength <= area.length;) {
    const id = asciiAt(area, at, idLength)
    // Padding after the last frame is zeros, which fail this test and end the loop.
    if (!/^[A-Z0-9]+$/.test(id)) break
    // The size field is as long as the id. Only version 4 keeps the highest bit of each byte free
    // here.
    const size = sizeAt(area, at + idLength, idLength, version === 4 ? 7 : 8)
    const end = at + headerLength + size
    if (end > area.length) return { frames, cut: true }
    const flags = version === 2 ? 0 : area[at + headerLength - 1]!
    frames.push({ id, flags, data: area.subarray(at + headerLength, end) })
    at = end
  }
  return { frames, cut: false }
}

/** Empty for what is compressed or encrypted. */
function plainData({ data, flags }: Frame, version: number, isUnsynced: boolean): Uint8Array {
  if (flags & (version === 4 ? 0x0c : 0xc0)) return data.subarray(0, 0)
  // Before version 4 the whole area was already cleaned in `parseId3v2`; doing it again could drop
  // real zeros.
  if (version !== 4) return data
  // This flag puts a four-byte length ahead of the content, which would otherwise be read as text.
  const plain = flags & 0x01 ? data.subarray(4) : data
  return flags & 0x02 || isUnsynced ? removeUnsync(plain) : plain
}

function readFrames(frames: Frame[], version: number, isUnsynced: boolean): Found {
  const found: Found = {}
  for (const frame of frames) {
    const field = FRAMES[frame.id]
    const text = field && decodeTextFrame(plainData(frame, version, isUnsynced))
    // An empty frame does not erase a value found earlier; among filled ones the last wins.
    if (!text) continue
    if (field !== 'durationSec') {
      found[field] = text
      continue
    }
    const ms = Number(text.replace(/\D/g, ''))
    // Text without digits becomes 0 and an endless row of digits becomes Infinity; both are left
    // out. "90000" gives 90 seconds.
    if (ms > 0 && Number.isSafeInteger(ms)) found.durationSec = ms / 1000
  }
  return found
}

/** From the file's start; null without a tag. */
export function parseId3v2(bytes: Uint8Array): Id3v2 | null {
  const tagEnd = id3v2TagLength(bytes)
  if (tagEnd === 0) return null
  const version = bytes[3]!
  const flags = bytes[5]!
  const isUnsynced = (flags & UNSYNCED) !== 0
  const framesEnd = tagEnd - footerLength(bytes)
  const isShort = bytes.length < framesEnd
  const raw = bytes.subarray(TAG_HEADER, framesEnd)
  // Up to version 3 the frame sizes count the cleaned bytes, so cleaning comes before splitting.
  // In version 4 they count the stored bytes, so it waits until the frames are apart.
  const area = isUnsynced && version < 4 ? removeUnsync(raw) : raw

  let start = 0
  if (flags & EXTENDED) {
    if (area.length < 4) return { tagEnd, truncated: isShort }
    // Version 4 counts these four bytes in the size, version 3 does not.
    start = version === 4 ? sizeAt(area, 0, 4, 7) : sizeAt(area, 0, 4, 8) + 4
  }
  const { frames, cut } = framesOf(area, start, version)
  const { albumArtist, ...found } = readFrames(frames, version, isUnsynced)
  const artist = found.artist ?? albumArtist
  return {
    ...found,
    ...(artist && { artist }),
    tagEnd,
    truncated: (cut || isShort) && !(found.title && artist),
  }
}

export const ID3V1_LENGTH = 128

/** From the file's last bytes; null when they name neither title nor artist. */
export function parseId3v1(bytes: Uint8Array): { title?: string; artist?: string; album?: string } | null {
  const tag = bytes.subarray(Math.max(0, bytes.length - ID3V1_LENGTH))
  if (tag.length < ID3V1_LENGTH || asciiAt(tag, 0, 3) !== 'TAG') return null
  const fieldAt = (at: number) => {
    // Each field has 30 bytes and ends at its first zero, or fills them all.
    const field = tag.subarray(at, at + 30)
    const end = field.indexOf(0)
    return cleanTagText(decodeSingleByte(end < 0 ? field : field.subarray(0, end)))
  }
  const [title, artist, album] = [fieldAt(3), fieldAt(33), fieldAt(63)]
  if (!title && !artist) return null
  return { ...(title && { title }), ...(artist && { artist }), ...(album && { album }) }
}
