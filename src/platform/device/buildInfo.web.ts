import Constants from 'expo-constants'
import type { BuildInfo } from '@/platform/types'

const config = Constants.expoConfig

export const buildInfo: BuildInfo = {
  serverUrl: String(config?.extra?.serverUrl ?? ''),
  version: config?.version ?? '',
  versionCode: Number(config?.extra?.versionCode) || 0,
  applicationId: String(config?.extra?.applicationId ?? ''),
  brand: '',
  manufacturer: '',
  deviceName: '',
  installSource: null,
  isDev: __DEV__,
}
