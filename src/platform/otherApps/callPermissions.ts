import { PermissionsAndroid, Platform } from 'react-native'

const NOTICES_SINCE = 33

async function ask(permission: 'android.permission.RECORD_AUDIO' | 'android.permission.CAMERA') {
  const answer = await PermissionsAndroid.request(permission).catch(() => 'denied')
  return answer === 'granted'
}

/** True when calls may use it. */
export const askMicrophone = (): Promise<boolean> => ask('android.permission.RECORD_AUDIO')
export const askCamera = (): Promise<boolean> => ask('android.permission.CAMERA')

let askedForNotices: Promise<unknown> = Promise.resolve()

/** Whatever the answer is, calls go on. */
export async function askNotifications(): Promise<void> {
  if (Number(Platform.Version) < NOTICES_SINCE) return
  askedForNotices = PermissionsAndroid.request('android.permission.POST_NOTIFICATIONS').catch(() => {})
  await askedForNotices
}

/** Without it Android hides Bluetooth devices. It takes a question beside an open one as refused. */
export async function askBluetooth(): Promise<void> {
  await askedForNotices
  await PermissionsAndroid.request('android.permission.BLUETOOTH_CONNECT').catch(() => {})
}
