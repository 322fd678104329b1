interface Note {
  type: OscillatorType
  /** In Hz. */
  pitch: number
  volume: number
  /** How long it takes to get loud, and all in all; in seconds. */
  riseS: number
  lengthS: number
}

/** A note that rises quickly and fades; `at` is in the context's own time. */
export function playNote(context: AudioContext, note: Note, at: number): void {
  const tone = context.createOscillator()
  const level = context.createGain()
  const end = at + note.lengthS
  tone.type = note.type
  tone.frequency.value = note.pitch
  level.gain.setValueAtTime(0, at)
  level.gain.linearRampToValueAtTime(note.volume, at + note.riseS)
  level.gain.exponentialRampToValueAtTime(0.0001, end)
  tone.connect(level).connect(context.destination)
  tone.start(at)
  tone.stop(end)
}
