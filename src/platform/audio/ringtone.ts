import InCallManager from 'react-native-incall-manager'
import { noticeMemory } from './noticeMemory'

const PATTERN = [0, 700, 500]

/** The phone's own ringtone; it heeds the silent mode. */
export function startRingtone(): void {
  const { ringVibrate } = noticeMemory()
  InCallManager.startRingtone('_DEFAULT_', ringVibrate ? PATTERN : 0, 'default', 0)
}

export function stopRingtone(): void {
  InCallManager.stopRingtone()
}
