import * as Application from 'expo-application'
import Constants from 'expo-constants'
import { Platform } from 'react-native'
import DeviceInfo from 'react-native-device-info'
import type { BuildInfo } from '@/platform/types'

const phone = Platform.constants as { Brand?: string; Manufacturer?: string; Model?: string }

const installer = DeviceInfo.getInstallerPackageNameSync()

export const buildInfo: BuildInfo = {
  serverUrl: String(Constants.expoConfig?.extra?.serverUrl ?? ''),
  version: Application.nativeApplicationVersion ?? '',
  versionCode: Number(Application.nativeBuildVersion) || 0,
  applicationId: Application.applicationId ?? '',
  brand: phone.Brand ?? '',
  manufacturer: phone.Manufacturer ?? '',
  deviceName: phone.Model ?? '',
  installSource: installer === 'unknown' ? null : installer,
  isDev: __DEV__,
}
