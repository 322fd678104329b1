import { CUE_VOLUME, CUES, NOTE_S } from './cueNotes'

let audio: AudioContext | null = null

function playNote(context: AudioContext, pitch: number, at: number): void {
  const tone = context.createOscillator()
  const level = context.createGain()
  tone.type = 'sine'
  tone.frequency.value = pitch
  level.gain.setValueAtTime(0, at)
  level.gain.linearRampToValueAtTime(CUE_VOLUME, at + 0.008)
  level.gain.exponentialRampToValueAtTime(0.0001, at + NOTE_S)
  tone.connect(level).connect(context.destination)
  tone.start(at)
  tone.stop(at + NOTE_S)
}

/** A short sound of the app's own. */
export function playCue(name: string): void {
  const notes = CUES[name]
  // Before the first touch a browser plays nothing, and complains on its console.
  if (!notes || typeof AudioContext === 'undefined' || !navigator.userActivation?.hasBeenActive) return
  const context = (audio ??= new AudioContext())
  void context.resume()
  for (const [pitch, start] of notes) playNote(context, pitch, context.currentTime + start / 1000)
}
