import type { Vibrator } from './types'

const TICK_MS = 10

function buzz(ms: number): boolean {
  if (typeof navigator === 'undefined' || !navigator.vibrate) return false
  // Before the first touch a browser refuses, and complains on its console.
  return navigator.userActivation?.hasBeenActive === true && navigator.vibrate(ms)
}

export const vibrator: Vibrator = {
  perform: async () => buzz(TICK_MS),
  vibrate(ms) {
    buzz(ms)
  },
}
