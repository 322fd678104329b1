import { writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { waveFile } from '../../service/seed/waveFile'
import { CUE_VOLUME, CUES, NOTE_S } from '../../src/platform/sound/cueNotes'

/** The app's short sounds as files, for phones: browsers play their notes themselves. */
const RATE = 24_000
const ATTACK_S = 0.008

function render(notes: (typeof CUES)[string]): Int16Array {
  const seconds = Math.max(...notes.map(([, start]) => start)) / 1000 + NOTE_S
  const samples = new Float64Array(Math.ceil(seconds * RATE))
  for (const [pitch, start] of notes) {
    const from = Math.round((start / 1000) * RATE)
    for (let i = 0; i < NOTE_S * RATE; i += 1) {
      const t = i / RATE
      const level = t < ATTACK_S ? t / ATTACK_S : Math.exp((-7 * (t - ATTACK_S)) / NOTE_S)
      samples[from + i] = (samples[from + i] ?? 0) + CUE_VOLUME * level * Math.sin(2 * Math.PI * pitch * t)
    }
  }
  return Int16Array.from(samples, (sample) => Math.round(sample * 32_767))
}

for (const [name, notes] of Object.entries(CUES)) {
  const target = fileURLToPath(new URL(`../../assets/sounds/cue-${name}.wav`, import.meta.url))
  writeFileSync(target, waveFile(render(notes), RATE))
}
