import InCallManager from 'react-native-incall-manager'
import { RING_S } from '@/platform/notices/callNotices'
import { noticeMemory } from '@/platform/notices/noticeMemory'

const PATTERN = [0, 700, 500]
/** The phone's own ringtone; it heeds the silent mode. */
export function startRingtone(): void {
  const { ringVibrate } = noticeMemory()
  InCallManager.startRingtone('_DEFAULT_', ringVibrate ? PATTERN : 0, 'default', RING_S)
}

export function stopRingtone(): void {
  InCallManager.stopRingtone()
}
