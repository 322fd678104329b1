import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type { ExpoConfig } from 'expo/config'
import {
  AndroidConfig,
  CodeGenerator,
  withAndroidManifest,
  withDangerousMod,
  withMainApplication,
} from 'expo/config-plugins'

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
    // The sessions and the id of this device belong to it alone; `staysHere` says it for a move to a new phone.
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

/** What the program does before any screen or JavaScript. */
const FIRST_STEPS = `
    // The layout stands as it is in every language; only texts have a direction.
    com.facebook.react.modules.i18nmanager.I18nUtil.instance.allowRTL(this, false)
    // Calls ring as loud as the phone's ringtone, and no other notice ends their sound. The notices' package can't
    // make such a channel, but it shows notices in it, and names it.
    if (android.os.Build.VERSION.SDK_INT >= 26) {
      val notices = getSystemService(android.app.NotificationManager::class.java)
      if (notices.getNotificationChannel("calls-sound-buzz") == null) {
        val high = android.app.NotificationManager.IMPORTANCE_HIGH
        val calls = android.app.NotificationChannel("calls-sound-buzz", "Tavik", high)
        val ringtone = android.media.AudioAttributes.USAGE_NOTIFICATION_RINGTONE
        val loudness = android.media.AudioAttributes.Builder().setUsage(ringtone).build()
        calls.setSound(android.provider.Settings.System.DEFAULT_RINGTONE_URI, loudness)
        calls.vibrationPattern = longArrayOf(500, 700)
        notices.createNotificationChannel(calls)
      }
    }`

const withFirstSteps = (app: ExpoConfig): ExpoConfig =>
  withMainApplication(app, (file) => {
    const { contents } = CodeGenerator.mergeContents({
      tag: 'first-steps',
      src: file.modResults.contents,
      anchor: /super\.onCreate\(\)/,
      offset: 1,
      newSrc: FIRST_STEPS,
      comment: '//',
    })
    file.modResults.contents = contents
    return file
  })

/** Android would make the window anew, and a call's sound lives in it. Words and sizes follow by themselves. */
const KEEPS_WINDOW = ['locale', 'layoutDirection', 'fontScale']

const withLastingWindow = (app: ExpoConfig): ExpoConfig =>
  withAndroidManifest(app, (file) => {
    const { $: window } = AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults)
    const changes = new Set([...(window['android:configChanges']?.split('|') ?? []), ...KEEPS_WINDOW])
    window['android:configChanges'] = [...changes].join('|')
    return file
  })

const RULES = 'data_extraction_rules'
/** Each has to be named: leaving out the root leaves out none of the others. */
const PLACES = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `    <exclude domain="${domain}" />\n`)
  .join('')

/** Since Android 12 a new phone gets the app's data from the old one, whatever `allowBackup` says. */
function staysHere(app: ExpoConfig): ExpoConfig {
  const named = withAndroidManifest(app, (file) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file.modResults)
    Object.assign(application.$, { 'android:dataExtractionRules': `@xml/${RULES}` })
    return file
  })
  return withDangerousMod(named, [
    'android',
    (file) => {
      const folder = path.join(file.modRequest.platformProjectRoot, 'app/src/main/res/xml')
      const parts = ['cloud-backup', 'device-transfer'].map((part) => `  <${part}>\n${PLACES}  </${part}>\n`)
      mkdirSync(folder, { recursive: true })
      writeFileSync(
        path.join(folder, `${RULES}.xml`),
        `<data-extraction-rules>\n${parts.join('')}</data-extraction-rules>\n`,
      )
      return file
    },
  ])
}

export default withFirstSteps(withLastingWindow(staysHere(config)))
