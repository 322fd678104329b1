import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'

/** Three ways for the cat to hop along the word mark: a sound at each landing, the last one the richest. */
const RATE = 48_000
const LENGTH_S = 2.7
const LANDINGS_S = [30, 44, 58, 72, 91].map((frame) => frame / 60)
const LOUDNESS = -19

type Voice = (pitch: number, isLast: boolean) => { seconds: number; at(t: number): number }

const TAU = 2 * Math.PI
const attack = (t: number, s: number) => Math.min(1, t / s)

/** A plucked tongue of metal over a wooden box. */
const kalimba: Voice = (pitch, isLast) => ({
  seconds: isLast ? 1.1 : 0.9,
  at: (t) => {
    const tongue = Math.sin(TAU * pitch * t) * Math.exp(-t * 4.2)
    const overtone = Math.sin(TAU * pitch * 2.01 * t) * 0.16 * Math.exp(-t * 7)
    const click = Math.sin(TAU * pitch * 5.4 * t) * 0.14 * Math.exp(-t * 38)
    const box = Math.sin(TAU * 148 * t) * 0.18 * Math.exp(-t * 26)
    return attack(t, 0.002) * (tongue + overtone + click + box)
  },
})

/** A drop that falls into water: the pitch runs up as the bubble closes. */
const bloop: Voice = (pitch, isLast) => {
  const rise = isLast ? 9 : 12
  return {
    seconds: isLast ? 0.42 : 0.3,
    at: (t) => {
      const phase = pitch * (t + (Math.exp(rise * Math.min(t, 0.12)) - 1) / rise)
      const body = Math.sin(TAU * phase) + 0.12 * Math.sin(2 * TAU * phase)
      return attack(t, 0.006) * Math.exp(-t * (isLast ? 11 : 15)) * body
    },
  }
}

/** A spring that is let go and trembles. */
const boing: Voice = (pitch, isLast) => {
  const tremble = isLast ? 15 : 19
  const fading = isLast ? 4.5 : 8
  return {
    seconds: isLast ? 1 : 0.55,
    at: (t) => {
      const bend = (0.07 * (1 - Math.cos(TAU * tremble * t) * Math.exp(-t * fading))) / tremble
      const phase = pitch * (t + bend)
      const wave = Math.sin(TAU * phase) + 0.32 * Math.sin(2 * TAU * phase) + 0.13 * Math.sin(3 * TAU * phase)
      return attack(t, 0.004) * Math.exp(-t * fading) * wave
    },
  }
}

/** Each landing's notes in Hz; a pentatonic climb that ends on a chord. */
const SOUNDS: Record<string, { voice: Voice; notes: number[][]; echo: number }> = {
  kalimba: {
    voice: kalimba,
    notes: [[392], [440], [523.3], [587.3], [392, 523.3, 659.3, 784]],
    echo: 0.3,
  },
  bloop: { voice: bloop, notes: [[262], [294], [349], [392], [262, 523.3]], echo: 0.22 },
  boing: { voice: boing, notes: [[233], [262], [311], [349], [233, 466]], echo: 0.16 },
}

function render({ voice, notes, echo }: (typeof SOUNDS)[string]): Float64Array {
  const samples = new Float64Array(Math.round(RATE * LENGTH_S))
  notes.forEach((chord, landing) => {
    const isLast = landing === notes.length - 1
    chord.forEach((pitch, index) => {
      // The notes of a chord follow each other like fingers on a string.
      const from = Math.round(((LANDINGS_S[landing] ?? 0) + index * 0.035) * RATE)
      const { seconds, at } = voice(pitch, isLast)
      const volume = (isLast ? 1 : 0.7 + landing * 0.05) / Math.sqrt(chord.length)
      const count = Math.round(seconds * RATE)
      for (let i = 0; i < count && from + i < samples.length; i += 1) {
        const release = Math.min(1, (count - i) / (0.05 * RATE))
        samples[from + i] = (samples[from + i] ?? 0) + volume * release * at(i / RATE)
      }
    })
  })
  for (const [delay, share] of [
    [0.083, echo],
    [0.131, echo * 0.6],
    [0.211, echo * 0.35],
  ] as const) {
    const shift = Math.round(delay * RATE)
    for (let i = samples.length - 1; i >= shift; i -= 1)
      samples[i] = (samples[i] ?? 0) + share * (samples[i - shift] ?? 0)
  }
  return samples
}

const ffmpeg = (...args: string[]) =>
  execFileSync('ffmpeg', ['-hide_banner', '-y', ...args], { stdio: 'pipe' })

function loudnessOf(file: string): number {
  const report = execFileSync('sh', [
    '-c',
    `ffmpeg -hide_banner -i "${file}" -af ebur128 -f null - 2>&1`,
  ]).toString()
  return Number(/Integrated loudness:\s+I:\s+(-?[\d.]+)/.exec(report)?.[1])
}

const work = mkdtempSync(path.join(tmpdir(), 'sounds-'))
const target = fileURLToPath(new URL('../../assets/sounds/', import.meta.url))

for (const [name, sound] of Object.entries(SOUNDS)) {
  const raw = path.join(work, `${name}.raw`)
  const wave = path.join(work, `${name}.wav`)
  writeFileSync(raw, Buffer.from(Float32Array.from(render(sound), (sample) => sample * 0.2).buffer))
  ffmpeg('-f', 'f32le', '-ar', `${RATE}`, '-ac', '1', '-i', raw, '-af', 'lowpass=f=7000', wave)
  const gain = LOUDNESS - loudnessOf(wave)
  const out = path.join(target, `${name}.mp3`)
  ffmpeg('-i', wave, '-af', `volume=${gain}dB,alimiter=limit=0.8:level=false`, '-b:a', '96k', out)
  console.log(name, `${loudnessOf(out)} LUFS`, `${readFileSync(out).length} bytes`)
}
rmSync(work, { recursive: true })
