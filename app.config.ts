import type { ExpoConfig } from 'expo/config'

const config: ExpoConfig = {
  name: 'Tavik',
  slug: 'tavik',
  scheme: 'tavik',
  version: '3.1.0',
  orientation: 'portrait',
  userInterfaceStyle: 'dark',
  platforms: ['android', 'web'],
  android: { package: 'example.tavik.app', versionCode: 57 },
  web: { bundler: 'metro', output: 'single' },
  plugins: [['expo-router', { root: './src/routes' }]],
  experiments: { typedRoutes: false },
  extra: { serverUrl: process.env.TAVIK_SERVER_URL ?? '' },
}

export default config
