import type { AudioTags } from '@/media/trackRules'
import { ID3V1_LENGTH, id3v2TagLength, parseId3v1, parseId3v2 } from './id3'
import { mp3DurationFromFrames } from './mpegFrames'

const FIRST_BYTES = 16_384
const LONGEST_TAG = 196_608
const FRAME_BYTES = 4096
/** Fewer bytes of sound than this may not hold a whole frame. */
const ENOUGH_SOUND = 1024
const LONGEST_SEC = 86_400

interface PartOfFile {
  bytes: Uint8Array
  /** Of the whole file. */
  total: number | null
}

/** Gives null when the server does not answer with the part asked for. Never rejects. */
export type FetchRange = (url: string, range: string) => Promise<PartOfFile | null>

function joined(a: Uint8Array, b: Uint8Array): Uint8Array {
  const whole = new Uint8Array(a.length + b.length)
  whole.set(a)
  whole.set(b, a.length)
  return whole
}

/** Reads a few small parts of the file; null when not even the first one came. */
export async function readMp3Tags(
  url: string,
  fileSize: number | null | undefined,
  fetchRange: FetchRange,
): Promise<AudioTags | null> {
  const first = await fetchRange(url, `bytes=0-${FIRST_BYTES - 1}`)
  if (!first) return null
  const total = first.total ?? fileSize ?? null
  const tagLength = id3v2TagLength(first.bytes)
  let { bytes } = first
  let tag = parseId3v2(bytes)

  const wanted = Math.min(tagLength, LONGEST_TAG)
  if (tag?.truncated && bytes.length === FIRST_BYTES && bytes.length < wanted) {
    const rest = await fetchRange(url, `bytes=${FIRST_BYTES}-${wanted - 1}`)
    if (rest) {
      bytes = joined(bytes, rest.bytes)
      tag = parseId3v2(bytes)
    }
  }
  const { title, artist, album, durationSec } = tag ?? {}
  const found: AudioTags = {
    ...(title && { title }),
    ...(artist && { artist }),
    ...(album && { album }),
    ...(durationSec && { durationSec }),
  }

  if (!found.durationSec && (total === null || total > tagLength)) {
    const isAtHand = bytes.length >= tagLength + ENOUGH_SOUND
    const sound = isAtHand
      ? bytes.subarray(tagLength)
      : (await fetchRange(url, `bytes=${tagLength}-${tagLength + FRAME_BYTES - 1}`))?.bytes
    const seconds = sound && mp3DurationFromFrames(sound, total === null ? null : total - tagLength)
    if (seconds && seconds > 0 && seconds < LONGEST_SEC) found.durationSec = seconds
  }

  if ((!found.title || !found.artist) && total !== null && total > tagLength + ID3V1_LENGTH) {
    const end = await fetchRange(url, `bytes=-${ID3V1_LENGTH}`)
    return { ...(end && parseId3v1(end.bytes)), ...found }
  }
  return found
}
