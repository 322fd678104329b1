import { setAudioModeAsync } from 'expo-audio'

const MODES = {
  /** For listening: it goes on in the background and in silent mode, and alone. */
  music: { playsInSilentMode: true, shouldPlayInBackground: true, interruptionMode: 'doNotMix' },
  /** For short sounds: nothing else stops for them, neither music of other apps nor a call. */
  brief: { playsInSilentMode: false, shouldPlayInBackground: false, interruptionMode: 'mixWithOthers' },
} as const

/** The one asked for last, which the phone may still be changing to. */
let mode: keyof typeof MODES | null = null
let change = Promise.resolve()

/** Changes it only where it must: each change takes a running call off its route. */
export function setSoundMode(wanted: keyof typeof MODES): Promise<void> {
  if (wanted === mode) return change
  mode = wanted
  change = setAudioModeAsync({
    ...MODES[wanted],
    allowsRecording: false,
    shouldRouteThroughEarpiece: false,
  }).catch((failure: unknown) => {
    mode = null
    throw failure
  })
  return change
}
