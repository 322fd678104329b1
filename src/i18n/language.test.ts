import { beforeEach, expect, it, vi } from 'vitest'
import { files } from '@/platform/storage/files'
import { resolveLang } from './language'

const english = { languageCode: 'en', regionCode: 'US' }

it.each([
  ['auto', [english, { languageCode: 'FA', regionCode: null }], undefined, 'fa'],
  ['auto', [{ languageCode: 'en', regionCode: 'ir' }], undefined, 'fa'],
  ['auto', [english], 'Asia/Tehran', 'fa'],
  ['auto', [english], 'asia/tehran', 'en'],
  ['auto', [], undefined, 'en'],
  ['en', [{ languageCode: 'fa', regionCode: 'IR' }], 'Asia/Tehran', 'en'],
  ['fa', [english], undefined, 'fa'],
] as const)('%s on %j in %s is %s', (pref, locales, zone, lang) => {
  expect(resolveLang(pref, locales, zone)).toBe(lang)
})

beforeEach(() => vi.resetModules())

it.each([
  ['{"pref":"fa"}', 'fa'],
  ['{"pref":"de"}', 'auto'],
  ['null', 'auto'],
  ['{', 'auto'],
])('reads %s at the start', async (stored, pref) => {
  files.write('tavik-lang.json', stored)
  const { useLangStore } = await import('./language')
  expect(useLangStore.getState().pref).toBe(pref)
})

it('keeps the choice for the next start', async () => {
  const { getLang, setLangPref } = await import('./language')
  setLangPref('en')
  expect(getLang()).toBe('en')
  setLangPref('fa')
  expect(getLang()).toBe('fa')
  expect(files.read('tavik-lang.json')).toBe('{"pref":"fa"}')
})
