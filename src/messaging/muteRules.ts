import type { Mute } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { formatClock, parseUtc } from '@/i18n/format'
import { t } from '@/i18n/text'

/** Epoch ms; 0 for no mute, infinite for one without an end. */
export function muteEndMs(mute: Mute | undefined): number {
  return mute === 'forever' ? Infinity : (parseUtc(mute)?.getTime() ?? 0)
}

export function isMuted(mute: Mute | undefined, now = serviceNow()): boolean {
  return muteEndMs(mute) > now
}

/** '' when nothing is muted any more. */
export function muteHint(mute: Mute | undefined, now = serviceNow()): string {
  const end = muteEndMs(mute)
  if (end <= now) return ''
  if (end === Infinity) return t('chats.mutedForever')
  const isToday = parseUtc(mute)?.toDateString() === new Date(now).toDateString()
  // A mute with an end lasts a day at most, so another date is tomorrow.
  return t(isToday ? 'chats.mutedUntil' : 'chats.mutedUntilTomorrow', { time: formatClock(mute) })
}

/** When the next mute ends by itself; infinite when none does. */
export function nextMuteEnd(rows: { mutedUntil?: Mute }[], now = serviceNow()): number {
  return Math.min(Infinity, ...rows.map((row) => muteEndMs(row.mutedUntil)).filter((end) => end > now))
}
