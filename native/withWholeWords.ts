import { AndroidConfig, type ConfigPlugin, withAndroidStyles } from 'expo/config-plugins'

/**
 * React measures a text by the widths of its letters. Since Android 15 the phone breaks lines by their ink, which
 * reaches further for some, as "آ": the last word or letter would stand on a line that nobody sees.
 */
const withWholeWords: ConfigPlugin = (app) =>
  withAndroidStyles(app, (file) => {
    file.modResults = AndroidConfig.Styles.assignStylesValue(file.modResults, {
      add: true,
      parent: AndroidConfig.Styles.getAppThemeGroup(),
      name: 'android:useBoundsForWidth',
      value: 'false',
      targetApi: '35',
    })
    return file
  })

export default withWholeWords
