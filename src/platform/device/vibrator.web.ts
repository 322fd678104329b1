import type { Vibrator } from '@/platform/types'

const TICK_MS = 10

function buzz(ms: number | number[]): boolean {
  if (typeof navigator === 'undefined' || !navigator.vibrate) return false
  // Before the first touch a browser refuses, and complains on its console.
  return navigator.userActivation?.hasBeenActive === true && navigator.vibrate(ms)
}

let repeating: ReturnType<typeof setInterval> | undefined

function cancel(): void {
  clearInterval(repeating)
  buzz(0)
}

export const vibrator: Vibrator = {
  perform: async () => buzz(TICK_MS),
  vibrate(ms) {
    buzz(ms)
  },
  repeat([wait = 0, ...pattern]) {
    cancel()
    const length = pattern.reduce((sum, ms) => sum + ms, wait)
    buzz(pattern)
    repeating = setInterval(() => buzz(pattern), length)
  },
  cancel,
}
