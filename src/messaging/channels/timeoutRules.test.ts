import { beforeEach, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { isTimedOut, timeoutWhen } from './timeoutRules'

const now = new Date(2025, 2, 12, 12, 0).getTime()
const at = (day: number, hour: number) => new Date(2025, 2, day, hour, 5).toISOString()

beforeEach(() => useLangStore.setState({ lang: 'en' }))

it.each([
  [at(12, 18), '18:05'],
  [at(13, 9), 'Mar 13, 2025 09:05'],
  ['x', ''],
  [null, ''],
])('words the end %s', (until, text) => expect(timeoutWhen(until, now)).toBe(text))

it('is over when its end has passed or cannot be read', () => {
  expect(isTimedOut({ timeoutUntil: at(12, 18) }, now)).toBe(true)
  expect(isTimedOut({ timeoutUntil: at(12, 8) }, now)).toBe(false)
  expect(isTimedOut({ timeoutUntil: 'x' }, now)).toBe(false)
  expect(isTimedOut(undefined, now)).toBe(false)
})
