import { CUE_VOLUME, CUES, NOTE_S } from './cueNotes'
import { playNote } from './playNote.web'

/** By then every cue has ended. An open loudspeaker works on in silence for as long as the page is there. */
const REST_MS = 2000

let audio: AudioContext | null = null
let rest: ReturnType<typeof setTimeout> | undefined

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
  clearTimeout(rest)
  rest = setTimeout(() => void context.suspend(), REST_MS)
}
