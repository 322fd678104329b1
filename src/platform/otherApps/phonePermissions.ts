import { ActivityAction, startActivityAsync } from 'expo-intent-launcher'
import { PermissionsAndroid, Platform } from 'react-native'
import { withAudio } from '@/platform/calls/withAudio'
import { buildInfo } from '@/platform/device/buildInfo'
import type { PhonePermissions } from '@/platform/types'
import { links } from './links'

const NOTICES = 'android.permission.POST_NOTIFICATIONS'
const NOTICES_SINCE = 33
const FULL_SCREEN_SINCE = 34
export const FULL_SCREEN_INTENT_SETTINGS = 'android.settings.MANAGE_APP_USE_FULL_SCREEN_INTENT'

const version = Number(Platform.Version)

/** A settings page of the system about this app; the app's own page where that one is missing. */
async function openPage(action: string): Promise<void> {
  const { applicationId } = buildInfo
  const extra = applicationId ? { 'android.provider.extra.APP_PACKAGE': applicationId } : {}
  // The answer comes only when the user returns.
  await startActivityAsync(action, { extra }).catch(() => links.openAppSettings().catch(() => {}))
}

async function openVendorPage(open: 'openMiuiPermissions' | 'openAutostartSettings'): Promise<void> {
  if (withAudio((audio) => audio[open]?.()) !== true) await links.openAppSettings().catch(() => {})
}

async function noticesAllowed(): Promise<boolean | null> {
  const told = await Promise.resolve(withAudio((audio) => audio.areNotificationsEnabled?.())).catch(
    () => null,
  )
  if (told != null) return told
  return version < NOTICES_SINCE ? null : PermissionsAndroid.check(NOTICES).catch(() => null)
}

export const phonePermissions: PhonePermissions = {
  noticesAllowed,

  async allowNotices() {
    if (version >= NOTICES_SINCE) {
      const answer = await PermissionsAndroid.request(NOTICES).catch(() => null)
      // Granted, they may still be turned off for the app as a whole.
      if (answer === 'granted' && (await noticesAllowed()) !== false) return
    }
    await openPage(ActivityAction.APP_NOTIFICATION_SETTINGS)
  },

  fullScreenAllowed: () =>
    version < FULL_SCREEN_SINCE ? null : withAudio((audio) => audio.canUseFullScreenIntent?.() ?? null),
  openFullScreenPage: () => openPage(FULL_SCREEN_INTENT_SETTINGS),
  popupsAllowed: () => withAudio((audio) => audio.miuiPopupsAllowed?.()) === true,
  openPopupsPage: () => openVendorPage('openMiuiPermissions'),
  openAutostartPage: () => openVendorPage('openAutostartSettings'),
}
