import { startActivityAsync } from 'expo-intent-launcher'
import { PermissionsAndroid, Platform } from 'react-native'
import notifee, { AndroidNotificationSetting, AuthorizationStatus } from 'react-native-notify-kit'
import { buildInfo } from '@/platform/device/buildInfo'
import type { PhonePermissions } from '@/platform/types'
import { links } from './links'

const NOTICES = 'android.permission.POST_NOTIFICATIONS'
const NOTICES_SINCE = 33
const FULL_SCREEN_SINCE = 34
const APP_NOTICES = 'android.settings.APP_NOTIFICATION_SETTINGS'
const APP_FULL_SCREEN = 'android.settings.MANAGE_APP_USE_FULL_SCREEN_INTENT'
const MIUI_PERMISSIONS = 'miui.intent.action.APP_PERM_EDITOR'
const MIUI_AUTOSTART = 'miui.intent.action.OP_AUTO_START'

const version = Number(Platform.Version)
const { applicationId } = buildInfo

/** The app's own page of the system takes the place of one that is missing. */
const orAppPage = (page: Promise<unknown>): Promise<void> =>
  page.then(
    () => {},
    () => links.openAppSettings().catch(() => {}),
  )

async function noticesAllowed(): Promise<boolean | null> {
  const settings = await notifee.getNotificationSettings().catch(() => null)
  // The package takes a refusal for "not asked yet", since others do the asking here.
  return settings && settings.authorizationStatus === AuthorizationStatus.AUTHORIZED
}

export const phonePermissions: PhonePermissions = {
  noticesAllowed,

  async allowNotices() {
    if (version >= NOTICES_SINCE) {
      const answer = await PermissionsAndroid.request(NOTICES).catch(() => null)
      // Granted, they may still be turned off for the app as a whole.
      if (answer === 'granted' && (await noticesAllowed()) !== false) return true
    }
    const extra = { 'android.provider.extra.APP_PACKAGE': applicationId }
    await orAppPage(startActivityAsync(APP_NOTICES, { extra }))
    return true
  },

  async fullScreenAllowed() {
    if (version < FULL_SCREEN_SINCE) return null
    const settings = await notifee.getNotificationSettings().catch(() => null)
    return settings && settings.android.fullScreenIntent !== AndroidNotificationSetting.DISABLED
  },
  openFullScreenPage: () =>
    orAppPage(startActivityAsync(APP_FULL_SCREEN, { data: `package:${applicationId}` })),
  openPopupsPage: () =>
    orAppPage(startActivityAsync(MIUI_PERMISSIONS, { extra: { extra_pkgname: applicationId } })),
  openAutostartPage: () => orAppPage(startActivityAsync(MIUI_AUTOSTART)),
}
