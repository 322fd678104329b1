import { t, type TextKey } from '@/i18n/text'
import { buildInfo } from '@/platform/device/buildInfo'
import { phonePermissions } from '@/platform/otherApps/phonePermissions'
import { toast } from '@/ui/toast/toast'

export type PhoneRow = 'notifications' | 'fullScreen' | 'autostart' | 'miuiPopups'

const REFUSED_MS = 5000

interface PhoneRowFacts {
  title: TextKey
  desc: TextKey
  action: TextKey
  open: () => Promise<void>
}

async function allowNotices(): Promise<void> {
  if (!(await phonePermissions.allowNotices())) toast(t('notif.refusedByBrowser'), '⚠️', REFUSED_MS)
}

/** What the phone keeps from the app until the user allows it, in their order on the page. */
export const PHONE_ROWS: Record<PhoneRow, PhoneRowFacts> = {
  notifications: {
    title: 'notif.allowNotifications',
    desc: 'notif.allowNotificationsDesc',
    action: 'notif.allow',
    open: allowNotices,
  },
  fullScreen: {
    title: 'notif.fullScreen',
    desc: 'notif.fullScreenDesc',
    action: 'notif.open',
    open: phonePermissions.openFullScreenPage,
  },
  autostart: {
    title: 'notif.autostart',
    desc: 'notif.autostartDesc',
    action: 'notif.open',
    open: phonePermissions.openAutostartPage,
  },
  miuiPopups: {
    title: 'notif.miuiPopups',
    desc: 'notif.miuiPopupsDesc',
    action: 'notif.open',
    open: phonePermissions.openPopupsPage,
  },
}

const XIAOMI_FAMILY = ['xiaomi', 'redmi', 'poco']

/** Their phones hide notification settings of their own from other apps. */
export function isXiaomiFamily(manufacturer: string | null, brand: string | null): boolean {
  return [manufacturer, brand].some((name) => XIAOMI_FAMILY.includes((name ?? '').trim().toLowerCase()))
}

/** Those that are missing now. Where nobody can tell, nothing is asked for. */
export async function readPhoneRows(): Promise<PhoneRow[]> {
  const mayNotify = await phonePermissions.noticesAllowed()
  const isXiaomi = isXiaomiFamily(buildInfo.manufacturer, buildInfo.brand)
  const wanted: Record<PhoneRow, boolean> = {
    notifications: mayNotify === false,
    fullScreen: (await phonePermissions.fullScreenAllowed()) === false,
    autostart: isXiaomi,
    miuiPopups: isXiaomi,
  }
  return (Object.keys(PHONE_ROWS) as PhoneRow[]).filter((row) => wanted[row])
}
