import Constants from 'expo-constants'
import type { BuildInfo } from './types'

const config = Constants.expoConfig

export const buildInfo: BuildInfo = {
  serverUrl: String(config?.extra?.serverUrl ?? ''),
  version: config?.version ?? '',
  versionCode: config?.android?.versionCode ?? 0,
  applicationId: config?.android?.package ?? '',
  brand: '',
  manufacturer: '',
  deviceName: '',
  isDev: __DEV__,
}
