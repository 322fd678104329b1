/** Notes of each cue: pitch in Hz and start in ms. */
const CUES: Record<string, [pitch: number, start: number][]> = {
  message: [
    [880, 0],
    [1318.5, 70],
  ],
  poke: [
    [587.3, 0],
    [587.3, 110],
    [880, 220],
  ],
  mute: [
    [523.3, 0],
    [392, 80],
  ],
  unmute: [
    [392, 0],
    [523.3, 80],
  ],
  deafen: [
    [440, 0],
    [293.7, 80],
  ],
  undeafen: [
    [293.7, 0],
    [440, 80],
  ],
}
const NOTE_S = 0.16
const VOLUME = 0.12

let audio: AudioContext | null = null

function playNote(context: AudioContext, pitch: number, at: number): void {
  const tone = context.createOscillator()
  const level = context.createGain()
  tone.type = 'sine'
  tone.frequency.value = pitch
  level.gain.setValueAtTime(0, at)
  level.gain.linearRampToValueAtTime(VOLUME, at + 0.008)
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
