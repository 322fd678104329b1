import type { NativeCall } from './nativeSide'

/** What one call to the phone begins, and what it ends. */
function effectOf({ name, args: [first] }: NativeCall): { begins?: string; ends?: string[] } {
  switch (name) {
    case 'InCallManager.start':
      return { begins: 'sound' }
    case 'InCallManager.stop':
      return { ends: ['sound'] }
    case 'InCallManager.startRingtoneWithVibration':
      return { begins: 'ringtone' }
    case 'InCallManager.stopRingtone':
      return { ends: ['ringtone'] }
    case 'InCallManager.setKeepScreenOn':
      return first ? { begins: 'display' } : { ends: ['display'] }
    case 'Vibration.vibrateByPattern':
      return { begins: 'buzzing' }
    case 'Vibration.cancel':
      return { ends: ['buzzing'] }
    case 'VoicePage.start':
      return { begins: 'microphone' }
    case 'VoicePage.stop':
      return { ends: ['microphone'] }
    case 'CameraPage.start':
      return { begins: 'camera' }
    case 'CameraPage.stop':
      return { ends: ['camera'] }
    case 'NotifeeApiModule.displayNotification':
      return { begins: `notice ${(first as { id: string }).id}` }
    case 'NotifeeApiModule.cancelAllNotificationsWithIds':
      return { ends: (first as string[]).map((id) => `notice ${id}`) }
    case 'NotifeeApiModule.stopForegroundService':
      return { ends: ['notice ongoing-call'] }
    default:
      return {}
  }
}

/** What was begun on the phone and goes on. */
export function unstopped(calls: NativeCall[]): string[] {
  const open = new Set<string>()
  for (const call of calls) {
    const { begins, ends = [] } = effectOf(call)
    if (begins) open.add(begins)
    for (const end of ends) open.delete(end)
  }
  return [...open]
}
