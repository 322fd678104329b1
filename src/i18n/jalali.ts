/** Of any calendar; months are 1 to 12. */
export type Day = [year: number, month: number, day: number]

const DAY_MS = 86_400_000
const DAYS_BEFORE_MONTH = [0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334]

/** Counts days in cycles of 33 and 4 years of the Iranian calendar. */
export function toJalali(...[year, month, day]: Day): Day {
  const leapYears = month > 2 ? year + 1 : year
  let days =
    355666 +
    365 * year +
    Math.floor((leapYears + 3) / 4) -
    Math.floor((leapYears + 99) / 100) +
    Math.floor((leapYears + 399) / 400) +
    day +
    (DAYS_BEFORE_MONTH[month - 1] ?? 0)
  let jalaliYear = -1595 + 33 * Math.floor(days / 12053)
  days %= 12053
  jalaliYear += 4 * Math.floor(days / 1461)
  days %= 1461
  if (days > 365) {
    jalaliYear += Math.floor((days - 1) / 365)
    days = (days - 1) % 365
  }
  if (days < 186) return [jalaliYear, 1 + Math.floor(days / 31), 1 + (days % 31)]
  return [jalaliYear, 7 + Math.floor((days - 186) / 30), 1 + ((days - 186) % 30)]
}

/** The UTC day of a time in ms. */
export function utcDay(time: number): Day {
  const date = new Date(time)
  return [date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate()]
}

/** The first day of a Jalali year lies around 20 March. */
function newYear(jalaliYear: number): number {
  const year = jalaliYear + 621
  const first = [19, 20, 21, 22].find((day) => toJalali(year, 3, day)[0] === jalaliYear)
  if (first === undefined) throw new RangeError(`Invalid Jalali year ${jalaliYear}`)
  return Date.UTC(year, 2, first)
}

export const isLeapJalali = (year: number): boolean => newYear(year + 1) - newYear(year) === 366 * DAY_MS

export function toGregorian(...[year, month, day]: Day): Day {
  const daysBefore = month <= 7 ? 31 * (month - 1) : 186 + 30 * (month - 7)
  return utcDay(newYear(year) + (daysBefore + day - 1) * DAY_MS)
}
