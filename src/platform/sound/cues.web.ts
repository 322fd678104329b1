import { CUE_VOLUME, CUES, NOTE_S } from './cueNotes'
import { playNote } from './playNote.web'

let audio: AudioContext | null = null

/** A short sound of the app's own. */
export function playCue(name: string): void {
  const notes = CUES[name]
  // Before the first touch a browser plays nothing, and complains on its console.
  if (!notes || typeof AudioContext === 'undefined' || !navigator.userActivation?.hasBeenActive) return
  const context = (audio ??= new AudioContext())
  void context.resume()
  const voice = { type: 'sine', volume: CUE_VOLUME, riseS: 0.008, lengthS: NOTE_S } as const
  for (const [pitch, start] of notes)
    playNote(context, { ...voice, pitch }, context.currentTime + start / 1000)
}
