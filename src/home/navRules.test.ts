import { afterEach, beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { navBottomPad, tabLabel } from './navRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))
afterEach(() => useLangStore.setState({ lang: 'fa' }))

test('a tab says what waits in it', () => {
  expect([tabLabel('Servers', 0), tabLabel('Servers', 120)]).toEqual(['Servers', 'Servers (99+)'])
})

test('the bar keeps clear of the edge', () => {
  expect([navBottomPad(), navBottomPad(0), navBottomPad(24.4)]).toEqual([6, 6, 24])
})
