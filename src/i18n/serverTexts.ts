import { t, tp } from './text'

/** How long a server can be muted, in minutes; null is without an end. */
export const SERVER_MUTE_MINUTES = [15, 60, 180, 480, 1440, null] as const

export function muteLengthText(minutes: number | null): string {
  if (minutes === null) return t('srv.muteForever')
  return minutes < 60 ? t('srv.muteMinutes', { n: minutes }) : tp('srv.muteHours', minutes / 60)
}
