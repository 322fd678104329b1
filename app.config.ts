import type { ExpoConfig } from 'expo/config'

const VERSION_CODE = 57
const PACKAGE = 'example.tavik.app'

const config: ExpoConfig = {
  name: 'Tavik',
  slug: 'tavik',
  scheme: 'tavik',
  version: '3.1.0',
  orientation: 'portrait',
  userInterfaceStyle: 'dark',
  platforms: ['android', 'web'],
  icon: './assets/icons/icon.png',
  android: {
    package: PACKAGE,
    versionCode: VERSION_CODE,
    // The sessions and the id of this device belong to it alone; `withDataLeftHere` says it for a move to a new phone.
    allowBackup: false,
    permissions: [
      'RECORD_AUDIO',
      'MODIFY_AUDIO_SETTINGS',
      'CAMERA',
      'BLUETOOTH_CONNECT',
      'USE_FULL_SCREEN_INTENT',
      'FOREGROUND_SERVICE_MICROPHONE',
      'FOREGROUND_SERVICE_MEDIA_PROJECTION',
    ].map((name) => `android.permission.${name}`),
    // Packages bring them, for what the app does not do.
    blockedPermissions: [
      'SYSTEM_ALERT_WINDOW',
      'WRITE_CONTACTS',
      'SCHEDULE_EXACT_ALARM',
      'READ_MEDIA_AUDIO',
      'ACCESS_NOTIFICATION_POLICY',
      'ACCESS_WIFI_STATE',
      'DOWNLOAD_WITHOUT_NOTIFICATION',
    ].map((name) => `android.permission.${name}`),
    adaptiveIcon: {
      foregroundImage: './assets/icons/adaptive-front.png',
      backgroundImage: './assets/icons/adaptive-back.png',
      monochromeImage: './assets/icons/adaptive-plain.png',
    },
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/icons/favicon.png' },
  plugins: [
    ['expo-router', { root: './src/routes', sitemap: false }],
    ['expo-splash-screen', { image: './assets/splash.png', imageWidth: 174, backgroundColor: '#0b0c15' }],
    'expo-audio',
    'expo-video',
    // Without a microphone text of its own: `false` would take the permission from the whole app.
    'expo-image-picker',
    ['expo-media-library', { granularPermissions: ['photo', 'video'] }],
    [
      '@livekit/react-native-expo-plugin',
      { android: { audioType: 'communication', enableScreenShareService: true } },
    ],
    ['react-native-notify-kit', { android: { foregroundService: { types: ['microphone'] } } }],
    './native/withKotlin',
    './native/withLastingWindow',
    './native/withDataLeftHere',
    './native/withWholeWords',
    './native/withTrueTouches',
  ],
  experiments: { typedRoutes: false },
  extra: {
    serverUrl: process.env.TAVIK_SERVER_URL ?? '',
    // A web build is told nothing of the Android part. It is no package that could be replaced by a newer one; with
    // the developer screens it acts as one, so that the offer can be tried.
    versionCode: process.env.EXPO_PUBLIC_DEV_SCREENS ? VERSION_CODE : 0,
    applicationId: PACKAGE,
  },
}

export default config
