import { rmsToDb } from './loudness'
import { SOUND } from './soundProfile'

/** How the microphone tells speech from silence. */
export const VAD = {
  /** From this level on, sound counts as speech; full scale is 0 dB. */
  defaultDb: -45,
  /** The gate closes this far below the level at which it opened. */
  hystDb: 6,
  /** So long it stays open after the voice has fallen: longer than the pause between two words. */
  hangoverMs: 450,
} as const

const HANGOVER_FRAMES = Math.ceil(VAD.hangoverMs / SOUND.frameMs)
/** A key is struck faster than a word is begun. The frames held back here go out with the first voiced one. */
const TYPING_FRAMES = 4
/** So much louder a voice has to be right after a keystroke. */
const KEYSTROKE_DB = 10
const KEYSTROKE_FRAMES = 8

interface GateAnswer {
  voiced: boolean
  /** The gate shuts behind this frame. */
  last: boolean
}

/** Tells speech from silence, frame by frame. */
export class SpeechGate {
  thresholdDb: number = VAD.defaultDb
  typing = false
  private loudFrames = 0
  private openFrames = 0
  private keystrokeFrames = 0

  get isOpen(): boolean {
    return this.openFrames > 0
  }

  noteKeystroke(): void {
    this.keystrokeFrames = KEYSTROKE_FRAMES
  }

  hear(rms: number): GateAnswer {
    const strike = this.keystrokeFrames > 0 ? KEYSTROKE_DB : 0
    this.keystrokeFrames = Math.max(0, this.keystrokeFrames - 1)
    const needed = this.thresholdDb + (this.isOpen ? -VAD.hystDb : strike)
    this.loudFrames = rmsToDb(rms) >= needed ? this.loudFrames + 1 : 0
    const isSpeech = this.isOpen ? this.loudFrames > 0 : this.loudFrames >= (this.typing ? TYPING_FRAMES : 1)
    const wasOpen = this.isOpen
    this.openFrames = isSpeech ? HANGOVER_FRAMES : Math.max(0, this.openFrames - 1)
    return { voiced: isSpeech || wasOpen, last: wasOpen && !this.isOpen }
  }

  shut(): void {
    this.openFrames = 0
    this.loudFrames = 0
  }
}
