import { deviceLocales } from '@/platform/device/deviceLocale'
import { files } from '@/platform/storage/files'
import type { DeviceLocale } from '@/platform/types'
import { useLangStore, type Lang, type LangPref } from './langState'

export { getLang, isFa, useLangStore, type Lang, type LangPref, type LangState } from './langState'

const LANG_FILE = 'tavik-lang.json'

export const useLang = (): Lang => useLangStore((state) => state.lang)

export const useLangPref = (): LangPref => useLangStore((state) => state.pref)

export function resolveLang(pref: LangPref, locales: readonly Partial<DeviceLocale>[], zone?: string): Lang {
  if (pref !== 'auto') return pref
  const persian = locales.some((locale) => locale.languageCode?.toLowerCase() === 'fa')
  const inIran = locales.some((locale) => locale.regionCode?.toUpperCase() === 'IR')
  return persian || inIran || zone === 'Asia/Tehran' ? 'fa' : 'en'
}

function orElse<Value>(read: () => Value, fallback: Value): Value {
  try {
    return read()
  } catch {
    return fallback
  }
}

export function deviceLang(pref: LangPref): Lang {
  const locales = orElse(deviceLocales, [])
  const zone = orElse<string | undefined>(() => Intl.DateTimeFormat().resolvedOptions().timeZone, undefined)
  return resolveLang(pref, locales, zone)
}

export function setLangPref(pref: LangPref): void {
  useLangStore.setState({ pref, lang: deviceLang(pref) })
  files.write(LANG_FILE, JSON.stringify({ pref }))
}

function storedPref(): LangPref {
  const stored: unknown = orElse(() => JSON.parse(files.read(LANG_FILE) ?? 'null'), null)
  const pref = stored !== null && typeof stored === 'object' && 'pref' in stored ? stored.pref : 'auto'
  return pref === 'fa' || pref === 'en' ? pref : 'auto'
}

const pref = storedPref()
useLangStore.setState({ pref, lang: deviceLang(pref) })
