import { vibrator } from '@/platform/device/vibrator'
import { windowWork } from '@/platform/storage/windowWork.web'
import { playNote } from './playNote.web'
import { RING_PATTERN } from './ringPattern'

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
/** So long the other windows may not know yet that the call was answered or declined in this one. */
const NEWS_MS = 3000

let context: AudioContext | null = null
let timer: ReturnType<typeof setInterval> | undefined

function playRound(audio: AudioContext): void {
  for (const [pitch, start] of NOTES) playNote(audio, { ...VOICE, pitch }, audio.currentTime + start / 1000)
}

function play(): void {
  const audio = new AudioContext()
  context = audio
  playRound(audio)
  timer = setInterval(() => playRound(audio), ROUND_MS)
}

interface Turn {
  isOurs: boolean
  end: () => void
}

/** All windows of an account ring, but one of them sounds: until its ring is over, silent as it may be by then. */
let turn: Turn | null = null
let isToSound = false

function askForTurn(): Turn {
  const asked: Turn = { isOurs: false, end: () => {} }
  const over = new Promise<void>((resolve) => (asked.end = resolve))
  windowWork.inTurn('tavik.ring', () => {
    asked.isOurs = true
    if (asked === turn && isToSound) play()
    return over
  })
  return asked
}

/** Rings until it is stopped. A browser stays silent before the first touch. */
export function startRingtone({ sound, vibrate }: { sound: boolean; vibrate: boolean }): void {
  stopRingtone()
  if (vibrate) vibrator.repeat(RING_PATTERN)
  if (!sound || typeof AudioContext === 'undefined' || !navigator.userActivation?.hasBeenActive) return
  isToSound = true
  if (turn?.isOurs) play()
  turn ??= askForTurn()
}

export function stopRingtone(): void {
  isToSound = false
  vibrator.cancel()
  clearInterval(timer)
  void context?.close()
  context = null
}

export function setRinging(on: boolean): void {
  if (on || !turn) return
  setTimeout(turn.end, NEWS_MS)
  turn = null
}
