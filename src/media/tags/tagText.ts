import { singleSpaced } from '@/core/textCut'

/** The upper half of Windows' Arabic code page, in which many old Persian titles are written. */
const WINDOWS_1256 = [
  '€پ‚ƒ„…†‡ˆ‰ٹ‹Œچژڈگ‘’“”•–—ک™ڑ›œ\u200c\u200dں',
  '\u00a0،¢£¤¥¦§¨©ھ«¬\u00ad®¯°±²³´µ¶·¸¹؛»¼½¾؟',
  'ہءآأؤإئابةتثجحخدذرزسشصض×طظعغـفقك',
  'àلâمنهوçèéêëىيîï\u064b\u064c\u064d\u064eô\u064f\u0650÷\u0651ù\u0652ûü\u200e\u200fے',
].join('')

const isArabic = (unit: number) => unit >= 0x600 && unit <= 0x6ff
const isLatinLetter = (byte: number) => (byte >= 65 && byte <= 90) || (byte >= 97 && byte <= 122)

const arabicUnit = (byte: number) => (byte < 0x80 ? byte : WINDOWS_1256.charCodeAt(byte - 0x80))

const SLICE = 4096

/** In slices, since a call takes only so many arguments. */
function textOf(units: ArrayLike<number>): string {
  let text = ''
  for (let at = 0; at < units.length; at += SLICE) {
    text += String.fromCharCode(...Array.prototype.slice.call(units, at, at + SLICE))
  }
  return text
}

export function decodeUtf16(bytes: Uint8Array, bigEndian: boolean): string {
  const mark = bytes.length < 2 ? 0 : bytes[0]! * 256 + bytes[1]!
  const isMarked = mark === 0xfeff || mark === 0xfffe
  const high = (isMarked ? mark === 0xfeff : bigEndian) ? 0 : 1
  const units: number[] = []
  for (let at = isMarked ? 2 : 0; at + 1 < bytes.length; at += 2) {
    units.push(bytes[at + high]! * 256 + bytes[at + 1 - high]!)
  }
  return textOf(units)
}

/** Lead bytes of a sequence with so many more bytes, and the smallest character that needs them. */
const SEQUENCES = [
  { from: 0xc2, to: 0xdf, more: 1, least: 0x80 },
  { from: 0xe0, to: 0xef, more: 2, least: 0x800 },
  { from: 0xf0, to: 0xf4, more: 3, least: 0x10000 },
]

/** null when the bytes are anything else. */
export function decodeUtf8(bytes: Uint8Array): string | null {
  const units: number[] = []
  for (let at = 0; at < bytes.length; at += 1) {
    const lead = bytes[at]!
    if (lead < 0x80) {
      units.push(lead)
      continue
    }
    const sequence = SEQUENCES.find(({ from, to }) => lead >= from && lead <= to)
    if (!sequence) return null
    let point = lead & (0x3f >> sequence.more)
    for (let left = sequence.more; left > 0; left -= 1) {
      at += 1
      const next = bytes[at] ?? 0
      if ((next & 0xc0) !== 0x80) return null
      point = point * 64 + (next & 0x3f)
    }
    if (point < sequence.least || point > 0x10ffff || (point >= 0xd800 && point <= 0xdfff)) return null
    if (point < 0x10000) units.push(point)
    else units.push(0xd800 + ((point - 0x10000) >> 10), 0xdc00 + ((point - 0x10000) & 0x3ff))
  }
  return textOf(units)
}

/** Files claim Latin-1 and hold whatever their maker's computer wrote. */
export function decodeSingleByte(bytes: Uint8Array): string {
  const upper = bytes.filter((byte) => byte >= 0x80)
  if (upper.length === 0) return textOf(bytes)
  const unicode = decodeUtf8(bytes)
  if (unicode !== null) return unicode
  const arabic = upper.filter((byte) => isArabic(arabicUnit(byte))).length
  const latin = bytes.filter(isLatinLetter).length
  return textOf(arabic >= 2 && latin <= 2 * arabic ? Array.from(bytes, arabicUnit) : bytes)
}

/** Marks that could turn the line around a title, and what no line shows. */
// eslint-disable-next-line no-control-regex
const UNSEEN = /[\u0000-\u001f\u007f\u200b\u200e\u200f\u202a-\u202e\u2066-\u2069\ufeff]/g

export const cleanTagText = (text: string): string => singleSpaced(text.replace(UNSEEN, ' '))

/** The values of a frame, which zeros of so many bytes keep apart. */
function splitValues(bytes: Uint8Array, width: 1 | 2): Uint8Array[] {
  const values: Uint8Array[] = []
  let start = 0
  for (let at = 0; at + width <= bytes.length; at += width) {
    if (bytes[at] !== 0 || (width === 2 && bytes[at + 1] !== 0)) continue
    values.push(bytes.subarray(start, at))
    start = at + width
  }
  return [...values, bytes.subarray(start)]
}

/** The data of an ID3v2 text frame, whose first byte names the encoding. */
export function decodeTextFrame(data: Uint8Array): string {
  const encoding = data[0]
  const isUtf16 = encoding === 1 || encoding === 2
  const decode = (value: Uint8Array) => {
    if (isUtf16) return decodeUtf16(value, encoding === 2)
    return (encoding === 3 ? decodeUtf8(value) : null) ?? decodeSingleByte(value)
  }
  return splitValues(data.subarray(1), isUtf16 ? 2 : 1)
    .map((value) => cleanTagText(decode(value)))
    .filter(Boolean)
    .join(' / ')
}
