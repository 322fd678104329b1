import { startActivityAsync } from 'expo-intent-launcher'
import DeviceInfo from 'react-native-device-info'
import notifee, { AndroidNotificationSetting, AuthorizationStatus } from 'react-native-notify-kit'
import { foreground } from '@/platform/device/foreground'

const MIUI_PERMISSIONS = 'miui.intent.action.APP_PERM_EDITOR'

/** Asked for at once, while the phone answers later: this is what it last said. */
let fullScreenAllowed = true

async function askFullScreen(): Promise<void> {
  const { android } = await notifee.getNotificationSettings()
  fullScreenAllowed = android.fullScreenIntent !== AndroidNotificationSetting.DISABLED
}

void askFullScreen().catch(() => {})
foreground.listen((active) => {
  if (active) void askFullScreen().catch(() => {})
})

/** What the phone allows the app's notices, and the pages where it is set. */
export const phoneSettings = {
  areNotificationsEnabled: async () =>
    (await notifee.getNotificationSettings()).authorizationStatus !== AuthorizationStatus.DENIED,
  canUseFullScreenIntent: () => fullScreenAllowed,
  openAutostartSettings(): boolean {
    void notifee.openPowerManagerSettings().catch(() => {})
    return true
  },
  openMiuiPermissions(): boolean {
    const extra = { extra_pkgname: DeviceInfo.getBundleId() }
    void startActivityAsync(MIUI_PERMISSIONS, { extra }).catch(() => {})
    return true
  },
  installSource(): string | null {
    const source = DeviceInfo.getInstallerPackageNameSync()
    return source && source !== 'unknown' ? source : null
  },
}
