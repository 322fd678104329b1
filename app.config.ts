import type { ExpoConfig } from 'expo/config'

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
    package: 'example.tavik.app',
    versionCode: 57,
    // The sessions and the id of this device belong to it alone.
    allowBackup: false,
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW', 'android.permission.WRITE_CONTACTS'],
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
    // The layout stands as it is in every language; only texts have a direction.
    ['expo-localization', { supportsRTL: false }],
  ],
  experiments: { typedRoutes: false },
  extra: { serverUrl: process.env.TAVIK_SERVER_URL ?? '' },
}

export default config
