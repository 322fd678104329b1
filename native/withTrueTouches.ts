import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins'

const TOUCHED = 'app.notifee.core.NotificationReceiverActivity'

/** The notices' package lets any app on the phone say that a notice was touched, and so answer a call. */
const withTrueTouches: ConfigPlugin = (app) =>
  withAndroidManifest(app, (file) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file.modResults)
    const others = application.activity?.filter(({ $ }) => $['android:name'] !== TOUCHED) ?? []
    const closed = {
      'android:name': TOUCHED,
      'android:exported': 'false',
      'tools:replace': 'android:exported',
    } as const
    application.activity = [...others, { $: closed }]
    return file
  })

export default withTrueTouches
