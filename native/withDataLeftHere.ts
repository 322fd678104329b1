import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { AndroidConfig, type ConfigPlugin, withAndroidManifest, withDangerousMod } from 'expo/config-plugins'

const RULES = 'data_extraction_rules'
/** Each has to be named: leaving out the root leaves out none of the others. */
const PLACES = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `    <exclude domain="${domain}" />\n`)
  .join('')
const WAYS = ['cloud-backup', 'device-transfer'].map((way) => `  <${way}>\n${PLACES}  </${way}>\n`).join('')

/** Since Android 12 a new phone gets the app's data from the old one, whatever `allowBackup` says. */
const withDataLeftHere: ConfigPlugin = (app) => {
  const named = withAndroidManifest(app, (file) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file.modResults)
    Object.assign(application.$, { 'android:dataExtractionRules': `@xml/${RULES}` })
    return file
  })
  return withDangerousMod(named, [
    'android',
    (file) => {
      const folder = path.join(file.modRequest.platformProjectRoot, 'app/src/main/res/xml')
      mkdirSync(folder, { recursive: true })
      writeFileSync(
        path.join(folder, `${RULES}.xml`),
        `<data-extraction-rules>\n${WAYS}</data-extraction-rules>\n`,
      )
      return file
    },
  ])
}

export default withDataLeftHere
