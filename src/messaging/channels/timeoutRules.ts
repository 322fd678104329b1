import { serviceNow } from '@/core/serviceTime'
import { dayKey, formatClock, formatDateSeparator, parseUtc } from '@/i18n/format'

type EndTime = string | null | undefined

export function timeoutLeftMs(until: EndTime, now = serviceNow()): number {
  return Math.max(0, (parseUtc(until)?.getTime() ?? 0) - now)
}

export function isTimedOut(
  record: { timeoutUntil?: EndTime } | null | undefined,
  now = serviceNow(),
): boolean {
  return timeoutLeftMs(record?.timeoutUntil, now) > 0
}

/** The end as a clock time, with the day in front when it is not today. */
export function timeoutWhen(until: EndTime, now = serviceNow()): string {
  const isToday = dayKey(until) === dayKey(new Date(now).toISOString())
  return isToday ? formatClock(until) : `${formatDateSeparator(until, now)} ${formatClock(until)}`.trim()
}
