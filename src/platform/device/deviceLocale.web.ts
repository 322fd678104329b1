import type { DeviceLocale } from '@/platform/types'

function localeOf(tag: string): DeviceLocale {
  try {
    const { language, region } = new Intl.Locale(tag)
    return { languageCode: language, regionCode: region ?? null }
  } catch {
    return { languageCode: null, regionCode: null }
  }
}

export function deviceLocales(): DeviceLocale[] {
  return typeof navigator === 'undefined' ? [] : (navigator.languages ?? []).map(localeOf)
}
