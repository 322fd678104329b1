import { isolateLtr } from './direction'
import { isFa } from './langState'
import { localDigits, t, tDynamic, type TextKey } from './text'

type ServiceTime = string | null | undefined

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

const ENGLISH_MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const SIZE_UNITS = ['media.bytes', 'media.kb', 'media.mb', 'media.gb'] as const satisfies TextKey[]

export const toPersianNum = localDigits

/** Times of the service are UTC, most of them without saying so. */
export function parseUtc(text: ServiceTime): Date | null {
  if (!text || typeof text !== 'string') return null
  const iso = text.includes('T') ? text : text.replace(' ', 'T')
  const hasZone = /z/i.test(iso) || /[+-]\d\d:?\d\d$/.test(iso)
  const time = new Date(hasZone ? iso : `${iso}Z`)
  return Number.isNaN(time.getTime()) ? null : time
}

/** A time as the service writes it. */
export const nowUtcString = (now: number): string =>
  new Date(now).toISOString().slice(0, 19).replace('T', ' ')

const twoDigits = (value: number) => String(value).padStart(2, '0')

const clockOf = (time: Date) => localDigits(`${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`)

const dateOf = (time: Date) =>
  localDigits(`${time.getFullYear()}/${twoDigits(time.getMonth() + 1)}/${twoDigits(time.getDate())}`)

/** "Jan 5, 2025" */
export const englishDay = (time: Date): string =>
  `${ENGLISH_MONTHS[time.getMonth()]} ${time.getDate()}, ${time.getFullYear()}`

/** 1:05, after an hour 62:05; in Latin digits. */
export const minutesText = (wholeSeconds: number): string =>
  `${Math.floor(wholeSeconds / 60)}:${twoDigits(wholeSeconds % 60)}`

/** 1:05, from an hour on 1:02:05; in Latin digits. */
export function clockText(wholeSeconds: number): string {
  if (wholeSeconds < 3600) return minutesText(wholeSeconds)
  return `${Math.floor(wholeSeconds / 3600)}:${minutesText(wholeSeconds % 3600).padStart(5, '0')}`
}

/** The same in the digits of the language. */
export function formatSeconds(seconds: number | null | undefined): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(Number(seconds))) : 0
  return localDigits(clockText(whole))
}

/** The time label of lists. */
export function formatRelative(text: ServiceTime, now: Date | number): string {
  const time = parseUtc(text)
  if (!time) return ''
  const elapsed = Number(now) - time.getTime()
  if (elapsed < MINUTE) return t('date.now')
  if (elapsed < HOUR) return t('date.minAgo', { n: Math.floor(elapsed / MINUTE) })
  if (elapsed < DAY) return clockOf(time)
  if (elapsed < 7 * DAY) return tDynamic(`date.dayShort${time.getDay()}`)
  return dateOf(time)
}

export function formatClock(text: ServiceTime): string {
  const time = parseUtc(text)
  return time ? clockOf(time) : ''
}

/** Equal for times of the same local day; never shown. */
export function dayKey(text: ServiceTime): string {
  const time = parseUtc(text)
  return time ? `${time.getFullYear()}-${time.getMonth()}-${time.getDate()}` : ''
}

const midnight = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime()

export function formatDateSeparator(text: ServiceTime, now: Date | number): string {
  const time = parseUtc(text)
  if (!time) return ''
  // Rounded, because a day of the clock change has 23 or 25 hours.
  const daysAgo = Math.round((midnight(new Date(now)) - midnight(time)) / DAY)
  if (daysAgo === 0) return t('date.today')
  if (daysAgo === 1) return t('date.yesterday')
  if (daysAgo > 1 && daysAgo < 7) return tDynamic(`date.day${time.getDay()}`)
  return isFa() ? dateOf(time) : englishDay(time)
}

/** The later of two times, as it was written. */
export function newerSeen<A extends ServiceTime, B extends ServiceTime>(a: A, b: B): A | B {
  const timeA = parseUtc(a)
  const timeB = parseUtc(b)
  if (!timeB) return a
  return !timeA || timeB > timeA ? b : a
}

export function formatLastSeen(text: ServiceTime, now: Date | number): string {
  const time = parseUtc(text)
  if (!time) return t('date.lsOffline')
  const elapsed = Number(now) - time.getTime()
  const days = Math.floor(elapsed / DAY)
  if (elapsed < MINUTE) return t('date.lsJustNow')
  if (elapsed < HOUR) return t('date.lsMin', { n: Math.floor(elapsed / MINUTE) })
  if (elapsed < DAY) return t('date.lsHour', { n: Math.floor(elapsed / HOUR) })
  if (days === 1) return t('date.lsYesterday')
  if (days < 7) return t('date.lsDay', { n: days })
  if (days < 30) return t('date.lsWeek', { n: Math.floor(days / 7) })
  if (days < 365) return t('date.lsMonth', { n: Math.floor(days / 30) })
  return t('date.lsLongAgo')
}

const firstCharacter = (word: string | undefined) => [...(word ?? '')][0] ?? ''

export function getInitials(name: string | null | undefined): string {
  const [first, second] = (name ?? '').trim().split(/\s+/)
  return firstCharacter(first) + firstCharacter(second) || '?'
}

export function formatFileSize(size: number | null | undefined): string {
  if (!size) return ''
  let value = size
  let unit = 0
  while (value >= 1024 && unit < SIZE_UNITS.length - 1) {
    value /= 1024
    unit += 1
  }
  const tenths = (Math.round(value * 10) / 10).toFixed(1)
  return t(SIZE_UNITS[unit] ?? 'media.gb', { n: localDigits(tenths) })
}

/** The round trip keeps its Latin digits in both languages. */
export const formatPing = (ms: number): string =>
  isolateLtr(t('call.pingMs', { n: String(Math.max(0, Math.round(ms))) }))
