import { PermissionsAndroid, Platform } from 'react-native'

type Permission = Parameters<typeof PermissionsAndroid.request>[0]

let last: Promise<unknown> = Promise.resolve()

/** One question after the other: Android takes one beside an open one as refused. */
function ask(permission: Permission): Promise<boolean> {
  const answer = last
    .then(() => PermissionsAndroid.request(permission))
    .then(
      (given) => given === 'granted',
      () => false,
    )
  last = answer
  return answer
}

/** Earlier systems need none, and would take the app off the screen for a moment to say so. */
async function askSince(version: number, permission: Permission): Promise<void> {
  if (Number(Platform.Version) >= version) await ask(permission)
}

/** True when the app may use it. */
export const askMicrophone = (): Promise<boolean> => ask('android.permission.RECORD_AUDIO')
export const askCamera = (): Promise<boolean> => ask('android.permission.CAMERA')

/** Whatever the answer is, calls go on. */
export const askNotifications = (): Promise<void> => askSince(33, 'android.permission.POST_NOTIFICATIONS')

/** Without it Android hides Bluetooth devices. */
export const askBluetooth = (): Promise<void> => askSince(31, 'android.permission.BLUETOOTH_CONNECT')
