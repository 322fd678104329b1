import { serviceNow } from '@/core/serviceTime'
import { type Day, isLeapJalali, toGregorian, toJalali, utcDay } from '@/i18n/jalali'
import type { Lang } from '@/i18n/langState'

export const MIN_AGE = 13
export const MIN_YEAR_G = 1900
/** The service's day begins at midnight in Iran, wherever the phone is. */
const IRAN_OFFSET_MS = 12_600_000

export const JALALI_MONTHS = [
  'فروردین',
  'اردیبهشت',
  'خرداد',
  'تیر',
  'مرداد',
  'شهریور',
  'مهر',
  'آبان',
  'آذر',
  'دی',
  'بهمن',
  'اسفند',
]
export const GREGORIAN_MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]

export type Calendar = 'jalali' | 'gregorian'

export const calendarFor = (lang: Lang): Calendar => (lang === 'fa' ? 'jalali' : 'gregorian')

/** Year, month and day as far as they are picked. */
export interface BirthPick {
  y: number | null
  m: number | null
  d: number | null
}

export const NOTHING_PICKED: BirthPick = { y: null, m: null, d: null }

export interface PickResult {
  /** bad: no real date, or none that somebody alive can have been born on. */
  state: 'empty' | 'partial' | 'bad' | 'young' | 'ok'
  /** The Gregorian date, "2013-12-17". */
  iso?: string
}

/** While the year is open, its month keeps the day that only leap years have. */
export function monthLength(calendar: Calendar, y: number | null, m: number | null): number {
  if (m === null) return 31
  if (calendar === 'gregorian') return new Date(Date.UTC(y ?? 2000, m, 0)).getUTCDate()
  if (m <= 6) return 31
  return m < 12 || y === null || isLeapJalali(y) ? 30 : 29
}

export const todayParts = (now = serviceNow()): Day => utcDay(now + IRAN_OFFSET_MS)

/** Newest first. */
export function yearsFor(calendar: Calendar, now = serviceNow()): number[] {
  const today = todayParts(now)
  const [newest] = calendar === 'jalali' ? toJalali(...today) : today
  const oldest = calendar === 'jalali' ? toJalali(MIN_YEAR_G, 3, 21)[0] : MIN_YEAR_G
  return Array.from({ length: newest - oldest + 1 }, (_, i) => newest - i)
}

/** In whole years. */
export function ageOn([bornYear, bornMonth, bornDay]: Day, [year, month, day]: Day): number {
  const hadBirthday = month > bornMonth || (month === bornMonth && day >= bornDay)
  return year - bornYear - (hadBirthday ? 0 : 1)
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

export function readPick(calendar: Calendar, { y, m, d }: BirthPick, now = serviceNow()): PickResult {
  if (y === null || m === null || d === null) {
    return { state: y === null && m === null && d === null ? 'empty' : 'partial' }
  }
  if (d > monthLength(calendar, y, m)) return { state: 'bad' }
  const born: Day = calendar === 'jalali' ? toGregorian(y, m, d) : [y, m, d]
  const age = ageOn(born, todayParts(now))
  if (born[0] < MIN_YEAR_G || age < 0) return { state: 'bad' }
  return { state: age < MIN_AGE ? 'young' : 'ok', iso: [born[0], ...born.slice(1).map(twoDigits)].join('-') }
}

/** A day that the month no longer has is taken back. */
export function pickWith(
  calendar: Calendar,
  pick: BirthPick,
  part: keyof BirthPick,
  value: number,
): BirthPick {
  const next = { ...pick, [part]: value }
  return next.d !== null && next.d > monthLength(calendar, next.y, next.m) ? { ...next, d: null } : next
}
