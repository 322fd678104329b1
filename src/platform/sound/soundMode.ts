import { setAudioModeAsync } from 'expo-audio'

const MODES = {
  /** For listening: it goes on in the background and in silent mode, and alone. */
  music: { playsInSilentMode: true, shouldPlayInBackground: true, interruptionMode: 'doNotMix' },
  /** For short sounds: nothing else stops for them, neither music of other apps nor a call. */
  brief: { playsInSilentMode: false, shouldPlayInBackground: false, interruptionMode: 'mixWithOthers' },
} as const

let mode: keyof typeof MODES | null = null

/** Changes it only where it must: each change takes a running call off its route. */
export async function setSoundMode(wanted: keyof typeof MODES): Promise<void> {
  if (wanted === mode) return
  await setAudioModeAsync({ ...MODES[wanted], allowsRecording: false, shouldRouteThroughEarpiece: false })
  mode = wanted
}
