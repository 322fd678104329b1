import { waveFile } from './waveFile'

const RATE = 8000
const BARS = 64

/** The sound of a voice note as a WAV file: a hum in the rhythm of speech. */
export function hum(seconds: number, pitch: number): Buffer {
  const count = Math.round(seconds * RATE)
  const samples = Int16Array.from({ length: count }, (_, index) => {
    const time = index / RATE
    const tone = Math.sin(2 * Math.PI * pitch * time) + 0.4 * Math.sin(4 * Math.PI * pitch * time)
    return Math.round(tone * loudness(time) * 9000)
  })
  return waveFile(samples, RATE)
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
