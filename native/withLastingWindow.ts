import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins'

const CHANGES = ['locale', 'layoutDirection', 'fontScale']

/**
 * When the phone gets another language or size of text, Android would make the window anew, and a call's sound lives in
 * it. Words and sizes follow by themselves.
 */
const withLastingWindow: ConfigPlugin = (app) =>
  withAndroidManifest(app, (file) => {
    const { $: window } = AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults)
    const changes = new Set([...(window['android:configChanges']?.split('|') ?? []), ...CHANGES])
    window['android:configChanges'] = [...changes].join('|')
    return file
  })

export default withLastingWindow
