const RATE = 8000
const BARS = 64

/** The sound of a voice note as a WAV file: a hum in the rhythm of speech. */
export function hum(seconds: number, pitch: number): Buffer {
  const count = Math.round(seconds * RATE)
  const samples = Buffer.alloc(count * 2)
  for (let index = 0; index < count; index += 1) {
    const time = index / RATE
    const tone = Math.sin(2 * Math.PI * pitch * time) + 0.4 * Math.sin(4 * Math.PI * pitch * time)
    samples.writeInt16LE(Math.round(tone * loudness(time) * 9000), index * 2)
  }
  return Buffer.concat([wavHeader(samples.length), samples])
}

/** Its waveform, as voice notes carry it. */
export function waveformOf(seconds: number): string {
  const bars = Array.from({ length: BARS }, (_, bar) => Math.round(loudness((bar / BARS) * seconds) * 31))
  return Buffer.from(bars).toString('base64')
}

/** Syllables and pauses, from 0 to 1. */
function loudness(time: number): number {
  const syllable = Math.abs(Math.sin(time * 7.3) * Math.cos(time * 2.1))
  return Math.sin(time * 0.9) < -0.8 ? 0.04 : 0.1 + syllable * 0.9
}

function wavHeader(bytes: number): Buffer {
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(36 + bytes, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(RATE, 24)
  header.writeUInt32LE(RATE * 2, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(bytes, 40)
  return header
}
