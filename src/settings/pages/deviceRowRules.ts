import type { Device } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { isolateLtr } from '@/i18n/direction'
import { formatRelative } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { IconName } from '@/ui/iconPaths'

export const deviceLabel = ({ app, os }: Pick<Device, 'app' | 'os'>): string =>
  [app || t('devices.browser'), os].filter(Boolean).join(' · ')

export function deviceIcon(kind: string): IconName {
  if (kind === 'phone') return 'device'
  return kind === 'desktop' ? 'monitor' : 'globe'
}

/** When the device was last used, and from which address. */
export function deviceState({ current, activeNow, lastActive, ip }: Device): string {
  const activity = activeNow
    ? t('devices.online')
    : t('devices.lastActive', { time: formatRelative(lastActive, serviceNow()) })
  return [current && t('devices.thisDevice'), activity, ip && isolateLtr(ip)].filter(Boolean).join(' | ')
}
