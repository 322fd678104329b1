import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake'

let last = 0

/** Keeps the display on until the answer is called. */
export function keepAwake(): () => void {
  const tag = `tavik-${++last}`
  // Some browsers cannot, and none for a page that is not seen.
  const trying = activateKeepAwakeAsync(tag).catch(() => {})
  return () => void trying.then(() => deactivateKeepAwake(tag)).catch(() => {})
}
