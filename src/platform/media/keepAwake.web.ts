import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake'
import { foreground } from '@/platform/device/foreground.web'

let last = 0

/** Keeps the display on until the answer is called. */
export function keepAwake(): () => void {
  const tag = `tavik-${++last}`
  let trying = Promise.resolve()
  // Some browsers cannot, and none for a page that is not seen.
  const tryAgain = () => (trying = trying.then(() => activateKeepAwakeAsync(tag)).catch(() => {}))
  void tryAgain()
  // A page that is left loses its hold on the display.
  const unlisten = foreground.listen((active) => active && void tryAgain())
  return () => {
    unlisten()
    void trying.then(() => deactivateKeepAwake(tag)).catch(() => {})
  }
}
