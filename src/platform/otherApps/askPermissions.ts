import { PermissionsAndroid, Platform } from 'react-native'
import { untilBackInFront } from '@/platform/device/untilInFront'

type Permission = Parameters<typeof PermissionsAndroid.request>[0]

let last: Promise<void> = Promise.resolve()

/** One question after the other: Android takes one beside an open one as refused. */
function ask(permission: Permission): Promise<boolean> {
  return new Promise((resolve) => {
    last = last.then(() => {
      const answered = PermissionsAndroid.request(permission).then(
        (given) => resolve(given === 'granted'),
        () => resolve(false),
      )
      // One that was open when the user swiped the app away is never answered.
      return Promise.race([answered, untilBackInFront()])
    })
  })
}

const asked = new Set<Permission>()

/**
 * Once per run, and not where the system needs none: to say that nothing is to be asked, it takes the app off the
 * screen for a moment.
 */
async function askOnce(permission: Permission, since: number): Promise<boolean> {
  if (asked.has(permission) || Number(Platform.Version) < since) return false
  asked.add(permission)
  return ask(permission)
}

/** True when the app may use it. */
export const askMicrophone = (): Promise<boolean> => ask('android.permission.RECORD_AUDIO')
export const askCamera = (): Promise<boolean> => ask('android.permission.CAMERA')

/** Whatever the answer is, calls go on. */
export async function askNotifications(): Promise<void> {
  await askOnce('android.permission.POST_NOTIFICATIONS', 33)
}

/** Without it Android hides Bluetooth devices. True when they show only from now on. */
export async function askBluetooth(): Promise<boolean> {
  const permission = 'android.permission.BLUETOOTH_CONNECT'
  const wereShown = await PermissionsAndroid.check(permission)
  return !wereShown && askOnce(permission, 31)
}
