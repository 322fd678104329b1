/** The user's own switches. */
export interface Voice {
  muted: boolean
  deafened: boolean
  /** What `muted` goes back to when the user hears again. */
  mutedBeforeDeafen: boolean
}

type VoiceCue = 'mute' | 'unmute' | 'deafen' | 'undeafen'
type EngineStep = { muted: boolean } | { deafened: boolean }

// Both give the very same record back when nothing changes.

export function withMicMuted(voice: Voice, muted: boolean): Voice {
  if (voice.deafened) {
    if (!muted) return { muted: false, deafened: false, mutedBeforeDeafen: false }
    return voice.mutedBeforeDeafen ? voice : { ...voice, muted: true, mutedBeforeDeafen: true }
  }
  return voice.muted === muted ? voice : { ...voice, muted }
}

export function withDeafened(voice: Voice, deafened: boolean): Voice {
  if (voice.deafened === deafened) return voice
  return deafened
    ? { deafened, muted: true, mutedBeforeDeafen: voice.muted }
    : { deafened, muted: voice.mutedBeforeDeafen, mutedBeforeDeafen: false }
}

/** The microphone closes first and opens last. */
export function engineSteps(before: Voice, after: Voice): EngineStep[] {
  const steps: EngineStep[] = []
  if (after.muted && !before.muted) steps.push({ muted: true })
  if (after.deafened !== before.deafened) steps.push({ deafened: after.deafened })
  if (before.muted && !after.muted) steps.push({ muted: false })
  return steps
}

export function voiceCueFor(before: Voice, after: Voice): VoiceCue | null {
  if (after.deafened !== before.deafened) return after.deafened ? 'deafen' : 'undeafen'
  if (after.muted !== before.muted) return after.muted ? 'mute' : 'unmute'
  return null
}

interface Heard extends Pick<Voice, 'muted' | 'deafened'> {
  phase: string
  selfSpeaking: boolean
  levels: Record<string, number>
}

/** Somebody can be heard in the call: the user, or a person whom the user has not silenced. */
export function voiceHeard(call: Heard, threshold: number, volumes: Record<string, number>): boolean {
  if (call.phase !== 'active') return false
  if (call.selfSpeaking && !call.muted) return true
  if (call.deafened) return false
  return Object.entries(call.levels).some(([userId, level]) => level > threshold && volumes[userId] !== 0)
}
