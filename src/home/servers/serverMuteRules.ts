import type { Mute } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { formatClock, parseUtc } from '@/i18n/format'
import { t, tp } from '@/i18n/text'
import { timeoutWhen } from '@/messaging/channels/timeoutRules'
import { muteEndMs } from '@/messaging/muteRules'

export interface MuteOption {
  /** null is without an end. */
  minutes: number | null
  /** In the language of the moment. */
  readonly label: string
}

export function muteOptionLabel(minutes: number | null): string {
  if (minutes === null) return t('srv.muteForever')
  return minutes < 60 ? t('srv.muteMinutes', { n: minutes }) : tp('srv.muteHours', minutes / 60)
}

/** How long a server can be muted. */
export const MUTE_OPTIONS: readonly MuteOption[] = [15, 60, 180, 480, 1440, null].map((minutes) => ({
  minutes,
  get label() {
    return muteOptionLabel(minutes)
  },
}))

const dayOf = (ms: number) => new Date(ms).setHours(0, 0, 0, 0)

/** '' when the server is not muted any more. */
export function serverMuteHint(mute: Mute | undefined, now = serviceNow()): string {
  const end = muteEndMs(mute)
  if (end <= now) return ''
  if (end === Infinity) return t('srv.muteHintForever')
  const tomorrow = new Date(now)
  tomorrow.setDate(tomorrow.getDate() + 1)
  if (dayOf(end) === dayOf(tomorrow.getTime())) return t('srv.muteHintTomorrow', { time: formatClock(mute) })
  // Other apps mute for days.
  return t('srv.muteHintUntil', { time: timeoutWhen(parseUtc(mute)?.toISOString(), now) })
}
