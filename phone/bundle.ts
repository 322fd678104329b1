import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import vm from 'node:vm'

const root = path.resolve(import.meta.dirname, '..')
const bundleFile = path.join(root, 'dist', 'phone', 'app.js')
/** The last lines of a bundle, which start it. */
const STARTS = /^__r\((.+)\);$/gm

/** On a phone motion runs in an engine of its own. Here it shares the app's: of two modules the first one counts. */
const WORKLETS = `__d((...parts) => { parts[4].exports = worklets }, 'node_modules/react-native-worklets/src/index.ts')`

/** Bundles the app as a release for phones does, but with modules that go by their paths. */
export function bundleApp({ reuse }: { reuse: boolean }): void {
  if (reuse && existsSync(bundleFile)) return
  console.log('bundling the app for the phone …')
  mkdirSync(path.dirname(bundleFile), { recursive: true })
  const options = ['--platform=android', '--entry-file=src/entry.ts', '--dev=false', '--minify=false']
  const env = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_USE_METRO_REQUIRE: '1' }
  const command = ['expo', 'export:embed', ...options, `--bundle-output=${bundleFile}`]
  const { status, stderr } = spawnSync('npx', command, { cwd: root, env, encoding: 'utf8' })
  if (status !== 0) throw new Error(stderr)
}

interface Program {
  /** Defines all modules, and starts none. */
  script: vm.Script
  /** The modules that start the app, in their order. */
  starts: string[]
}

let program: Program | null = null

/** Read once: each phone runs these megabytes. */
export function appProgram(): Program {
  if (program) return program
  const bundle = readFileSync(bundleFile, 'utf8')
  const modules = bundle.replace(STARTS, '').replace('\n__d(', () => `\n${WORKLETS}\n__d(`)
  const starts = [...bundle.matchAll(STARTS)].map(([, name]) => JSON.parse(name!) as string)
  program = { script: new vm.Script(modules, { filename: 'app.js' }), starts }
  return program
}
