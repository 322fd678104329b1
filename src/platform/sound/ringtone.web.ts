import { vibrator } from '@/platform/device/vibrator'
import { RING_PATTERN } from './ringPattern'

/** Notes of the ringtone: pitch in Hz and start in ms. */
const NOTES: [pitch: number, start: number][] = [
  [659.3, 0],
  [784, 180],
  [987.8, 360],
  [784, 700],
  [987.8, 880],
]
const NOTE_S = 0.5
const VOLUME = 0.16
const ROUND_MS = 2600

let context: AudioContext | null = null
let timer: ReturnType<typeof setInterval> | undefined

function playRound(audio: AudioContext): void {
  for (const [pitch, start] of NOTES) {
    const at = audio.currentTime + start / 1000
    const tone = audio.createOscillator()
    const level = audio.createGain()
    tone.type = 'triangle'
    tone.frequency.value = pitch
    level.gain.setValueAtTime(0, at)
    level.gain.linearRampToValueAtTime(VOLUME, at + 0.015)
    level.gain.exponentialRampToValueAtTime(0.0001, at + NOTE_S)
    tone.connect(level).connect(audio.destination)
    tone.start(at)
    tone.stop(at + NOTE_S)
  }
}

/** Rings until it is stopped. A browser stays silent before the first touch. */
export function startRingtone({ sound, vibrate }: { sound: boolean; vibrate: boolean }): void {
  stopRingtone()
  if (vibrate) vibrator.repeat(RING_PATTERN)
  if (!sound || typeof AudioContext === 'undefined' || !navigator.userActivation?.hasBeenActive) return
  const audio = new AudioContext()
  context = audio
  playRound(audio)
  timer = setInterval(() => playRound(audio), ROUND_MS)
}

export function stopRingtone(): void {
  vibrator.cancel()
  clearInterval(timer)
  void context?.close()
  context = null
}
