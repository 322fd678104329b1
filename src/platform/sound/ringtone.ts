import InCallManager from 'react-native-incall-manager'
import { vibrator } from '@/platform/device/vibrator'
import { RING_PATTERN, RING_S } from './ringPattern'

const ROUNDS = Math.ceil((RING_S * 1000) / RING_PATTERN.reduce((sum, ms) => sum + ms, 0))
/** The manager plays a pattern only once. */
const BUZZES = Array.from({ length: ROUNDS }, () => RING_PATTERN).flat()

/** The phone's own ringtone; it heeds the silent mode. Android plays it only for the app in front. */
export function startRingtone({ sound, vibrate }: { sound: boolean; vibrate: boolean }): void {
  if (sound) InCallManager.startRingtone('_DEFAULT_', vibrate ? BUZZES : 0, 'default', RING_S)
  else if (vibrate) vibrator.repeat(RING_PATTERN)
}

export function stopRingtone(): void {
  vibrator.cancel()
  InCallManager.stopRingtone()
}
