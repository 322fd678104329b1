import { getLocales } from 'expo-localization'
import type { DeviceLocale } from '@/platform/types'

export function deviceLocales(): DeviceLocale[] {
  return getLocales().map(({ languageCode, regionCode }) => ({ languageCode, regionCode }))
}
