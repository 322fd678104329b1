import { cpSync, rmSync } from 'node:fs'
import path from 'node:path'
import {
  CodeGenerator,
  type ConfigPlugin,
  withDangerousMod,
  withMainActivity,
  withMainApplication,
} from 'expo/config-plugins'

/** What the program does before any screen or JavaScript. The file of each tells why. */
const AT_START = [
  'tavik.FixedLayout.keep(this)',
  'tavik.CallChannel.make(this)',
  'tavik.PictureDecoders.choose(this)',
]
/** What the app's window does besides. */
const IN_WINDOW = [
  'override fun onPause() { super.onPause(); tavik.SoundBehindOthers.keep(application) }',
  'override fun onActivityResult(request: Int, result: Int, data: android.content.Intent?) = tavik.SharedScreen.handOn(this, data) { super.onActivityResult(request, result, data) }',
]

const withLines = (source: string, anchor: RegExp, lines: string[]): string =>
  CodeGenerator.mergeContents({
    tag: 'tavik',
    src: source,
    newSrc: lines.join('\n'),
    anchor,
    offset: 1,
    comment: '//',
  }).contents

/** Puts the Kotlin beside this file into the Android project, and calls it there. */
const withKotlin: ConfigPlugin = (app) => {
  const begun = withMainApplication(app, (file) => {
    file.modResults.contents = withLines(file.modResults.contents, /super\.onCreate\(\)/, AT_START)
    return file
  })
  const called = withMainActivity(begun, (file) => {
    file.modResults.contents = withLines(file.modResults.contents, /^class MainActivity/, IN_WINDOW)
    return file
  })
  return withDangerousMod(called, [
    'android',
    (file) => {
      const { projectRoot, platformProjectRoot } = file.modRequest
      const target = path.join(platformProjectRoot, 'app/src/main/java/tavik')
      // A file that has another name by now would stand there twice.
      rmSync(target, { recursive: true, force: true })
      cpSync(path.join(projectRoot, 'native'), target, {
        recursive: true,
        filter: (from) => !from.endsWith('.ts'),
      })
      return file
    },
  ])
}

export default withKotlin
