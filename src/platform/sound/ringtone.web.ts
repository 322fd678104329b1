import { vibrator } from '@/platform/device/vibrator'
import { playNote } from './playNote.web'
import { RING_PATTERN } from './ringPattern'
import { ringInTurn } from './ringTurn.web'

/** Notes of the ringtone: pitch in Hz and start in ms. */
const NOTES: [pitch: number, start: number][] = [
  [659.3, 0],
  [784, 180],
  [987.8, 360],
  [784, 700],
  [987.8, 880],
]
const VOICE = { type: 'triangle', volume: 0.16, riseS: 0.015, lengthS: 0.5 } as const
const ROUND_MS = 2600

let context: AudioContext | null = null
let timer: ReturnType<typeof setInterval> | undefined
let isStopped = true

function playRound(audio: AudioContext): void {
  for (const [pitch, start] of NOTES) playNote(audio, { ...VOICE, pitch }, audio.currentTime + start / 1000)
}

function play(): void {
  if (isStopped) return
  const audio = new AudioContext()
  context = audio
  playRound(audio)
  timer = setInterval(() => playRound(audio), ROUND_MS)
}

/** Rings until it is stopped. A browser stays silent before the first touch. */
export function startRingtone({ sound, vibrate }: { sound: boolean; vibrate: boolean }): void {
  stopRingtone()
  if (vibrate) vibrator.repeat(RING_PATTERN)
  if (!sound || typeof AudioContext === 'undefined' || !navigator.userActivation?.hasBeenActive) return
  isStopped = false
  ringInTurn(play)
}

export function stopRingtone(): void {
  isStopped = true
  vibrator.cancel()
  clearInterval(timer)
  void context?.close()
  context = null
}
