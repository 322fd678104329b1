import { afterEach, beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { MUTE_OPTIONS, serverMuteHint } from './serverMuteRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))
afterEach(() => useLangStore.setState({ lang: 'fa' }))

const at = (day: number, hour: number, minute: number) => new Date(2025, 5, day, hour, minute)
const stamp = (time: Date) => time.toISOString().slice(0, 19).replace('T', ' ')

test.each([
  [at(10, 17, 5), 'Muted until 17:05'],
  [at(11, 0, 30), 'Muted until tomorrow, 00:30'],
  [at(13, 9, 0), /^Muted until .+ 09:00$/],
  [at(10, 11, 0), ''],
])('a mute until %s', (end, hint) => {
  expect(serverMuteHint(stamp(end), at(10, 12, 0).getTime())).toEqual(
    typeof hint === 'string' ? hint : expect.stringMatching(hint),
  )
})

test('the lengths read in the language of the moment', () => {
  expect(MUTE_OPTIONS.map(({ label }) => label)).toEqual([
    'For 15 Minutes',
    'For 1 Hour',
    'For 3 Hours',
    'For 8 Hours',
    'For 24 Hours',
    'Until I turn it back on',
  ])
})
