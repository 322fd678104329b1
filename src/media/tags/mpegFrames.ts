/** In kbit/s, by the index of a frame header less 1. */
const BITRATES = {
  mpeg1: [
    [32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448],
    [32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384],
    [32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  ],
  mpeg2: [
    [32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256],
    [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
    [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
  ],
} as const

const MPEG1 = 3
const MPEG2 = 2
const MPEG25 = 0

/** In Hz, by the version bits. */
const SAMPLE_RATES: Record<number, readonly number[]> = {
  [MPEG1]: [44100, 48000, 32000],
  [MPEG2]: [22050, 24000, 16000],
  [MPEG25]: [11025, 12000, 8000],
}

interface MpegHeader {
  offset: number
  frameLength: number
  bitrateKbps: number
  sampleRate: number
  samplesPerFrame: number
  mono: boolean
  mpeg1: boolean
}

/**
 * Decodes the four header bytes at `offset`; null when they are out of range or cannot be a frame.
 * A match may still be chance, as sound data can hold the same bits.
 */
export function readMpegHeader(bytes: Uint8Array, offset: number): MpegHeader | null {
  if (offset < 0 || offset + 4 > bytes.length) return null
  const [sync, kind, rates, mode] = bytes.subarray(offset, offset + 4) as unknown as [
    number,
    number,
    number,
    number,
  ]
  if (sync !== 0xff || kind < 0xe0) return null
  const version = (kind >> 3) & 3
  // The layer bits count backwards: 1 is layer 3 and 3 is layer 1. The reserved 0 becomes 4, which
  // has no row of bitrates and ends in null.
  const layer = 4 - ((kind >> 1) & 3)
  const mpeg1 = version === MPEG1
  // Index 0 (no stated bitrate) and 15 (not allowed) fall outside the row and give undefined. For
  // MPEG-1 layer 3, a third byte of 0x90 has index 9 and so 128 kbit/s.
  const bitrateKbps = BITRATES[mpeg1 ? 'mpeg1' : 'mpeg2'][layer - 1]?.[(rates >> 4) - 1]
  const sampleRate = SAMPLE_RATES[version]?.[(rates >> 2) & 3]
  if (!bitrateKbps || !sampleRate) return null
  // At 1152 samples, 128 kbit/s and 44100 Hz, a frame takes 1152 / 8 * 128000 / 44100 = 417.9, cut
  // to 417 bytes before padding.
  const samplesPerFrame = layer === 1 ? 384 : layer === 3 && !mpeg1 ? 576 : 1152
  const padding = (rates >> 1) & 1 ? (layer === 1 ? 4 : 1) : 0
  return {
    offset,
    frameLength: Math.floor(((samplesPerFrame / 8) * bitrateKbps * 1000) / sampleRate) + padding,
    bitrateKbps,
    sampleRate,
    samplesPerFrame,
    mono: mode >> 6 === 3,
    mpeg1,
  }
}

const SCAN_BYTES = 8192

function uint32(bytes: Uint8Array, at: number): number {
  // The view needs `byteOffset`, since `bytes` may be a part of a larger buffer. Reading past the
  // end throws, so callers check the length first.
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength).getUint32(at)
}

const nameAt = (bytes: Uint8Array, at: number) => String.fromCharCode(...bytes.subarray(at, at + 4))

/** How many frames the encoder says that there are; 0 when it does not. */
function countedFrames(bytes: Uint8Array, { offset, mono, mpeg1 }: MpegHeader): number {
  // The Xing block follows the header and the side information, whose length depends on version
  // and channels.
  const info = offset + 4 + (mpeg1 ? (mono ? 17 : 32) : mono ? 9 : 17)
  const isXing = ['Xing', 'Info'].includes(nameAt(bytes, info)) && info + 12 <= bytes.length
  // The lowest flag bit says whether a frame count is present.
  const xing = isXing && uint32(bytes, info + 4) & 1 ? uint32(bytes, info + 8) : 0
  if (xing > 0) return xing
  const vbri = offset + 36
  return nameAt(bytes, vbri) === 'VBRI' && vbri + 18 <= bytes.length ? uint32(bytes, vbri + 14) : 0
}

/**
 * The length in seconds, from bytes that begin at the audio. Without the encoder's own count it is reckoned
 * from the size of the audio, as if the bitrate never changed; null when neither is there.
 */
export function mp3DurationFromFrames(bytes: Uint8Array, audioSize?: number | null): number | null {
  // Negative for fewer than four bytes, so the loop does not run and the result is null.
  const last = Math.min(bytes.length - 4, SCAN_BYTES)
  for (let at = 0; at <= last; at += 1) {
    const header = readMpegHeader(bytes, at)
    if (!header) continue
    const frames = countedFrames(bytes, header)
    if (frames > 0) return (frames * header.samplesPerFrame) / header.sampleRate
    const next = at + header.frameLength
    // Without a count, a header is believed only if another one stands where its frame ends, or if
    // that place is beyond the bytes at hand. Otherwise the search goes on one byte later.
    if (next + 4 > bytes.length || readMpegHeader(bytes, next)) {
      return audioSize && audioSize > 0
        ? (Math.max(0, audioSize - at) * 8) / (header.bitrateKbps * 1000)
        : null
    }
  }
  return null
}
