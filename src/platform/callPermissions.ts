import { PermissionsAndroid, Platform } from 'react-native'

const NOTICES_SINCE = 33

/** True when calls may use the microphone. */
export async function askMicrophone(): Promise<boolean> {
  const answer = await PermissionsAndroid.request('android.permission.RECORD_AUDIO').catch(() => 'denied')
  return answer === 'granted'
}

/** Whatever the answer is, calls go on. */
export async function askNotifications(): Promise<void> {
  if (Number(Platform.Version) < NOTICES_SINCE) return
  await PermissionsAndroid.request('android.permission.POST_NOTIFICATIONS').catch(() => {})
}
