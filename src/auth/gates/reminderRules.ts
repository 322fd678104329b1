import { t, tp } from '@/i18n/text'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

/** `laterAt`: when the reminder was last put off, 0 for never. */
export function reminderDue(
  deadline: string | null | undefined,
  hasPhone: boolean,
  now: number,
  laterAt: number,
): boolean {
  const end = deadline && !hasPhone ? Date.parse(deadline) : NaN
  if (!(end > now)) return false
  const interval = end - now < DAY_MS ? HOUR_MS : 6 * HOUR_MS
  return laterAt === 0 || now - laterAt >= interval
}

export function timeLeftText(ms: number): string {
  const hours = Math.floor(ms / HOUR_MS)
  if (hours < 1) return t('account.graceSoon')
  if (hours < 24) return tp('account.hours', hours)
  return t('account.graceDaysHours', {
    days: tp('account.days', Math.floor(hours / 24)),
    hours: tp('account.hours', hours % 24),
  })
}
