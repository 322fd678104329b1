import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium, type Browser } from 'playwright-core'
import { startService } from '../service/startService'
import { BUILT_FOR, Phones, serveApp, type BrowserTest } from './harness'

// Usage: npm run e2e [-- --no-build] [word in a file or test name ...]

const TEST_MS = 120_000
const FILES_AT_ONCE = 3
const root = path.resolve(import.meta.dirname, '..')
const build = path.join(root, 'dist', 'e2e')
const shots = path.join(root, 'test-results')

const words = process.argv.slice(2).filter((word) => !word.startsWith('--'))
const result = { passed: 0, failed: 0 }

function findBrowser(): string {
  const names = [
    process.env.CHROMIUM,
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
  ]
  for (const name of names) {
    if (!name) continue
    if (path.isAbsolute(name) && existsSync(name)) return name
    const found = spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()
    if (found) return found
  }
  console.error(
    'The browser tests need Chromium. Install it (Debian: apt-get install chromium) or set CHROMIUM to its path.',
  )
  process.exit(1)
}

function buildApp(): void {
  if (process.argv.includes('--no-build') && existsSync(path.join(build, 'index.html'))) return
  console.log('building the app for the browser …')
  // The bundler's cache cannot tell this build, with its extra screens, from the others.
  const cache = path.join(root, 'node_modules', '.cache', 'e2e')
  mkdirSync(cache, { recursive: true })
  execFileSync('npx', ['expo', 'export', '-p', 'web', '--output-dir', build], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: {
      ...process.env,
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      EXPO_PUBLIC_DEV_SCREENS: '1',
      TMPDIR: cache,
      TAVIK_SERVER_URL: BUILT_FOR,
    },
  })
}

async function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: NodeJS.Timeout | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`not done after ${ms / 1000} s`)), ms)
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}

async function runFile(browser: Browser, file: string): Promise<void> {
  const { tests } = (await import(pathToFileURL(path.join(import.meta.dirname, file)).href)) as {
    tests: BrowserTest[]
  }
  const chosen = tests.filter((test) => words.every((word) => `${file} ${test.name}`.includes(word)))
  for (const test of chosen) {
    const service = await startService({ port: 0 })
    const app = await serveApp(build, service.url)
    const phones = new Phones(browser, app.url)
    const started = Date.now()
    try {
      const open = phones.open.bind(phones)
      await within(TEST_MS, test.run({ browser, baseUrl: app.url, serviceUrl: service.url, service, open }))
      if (phones.errors.length) throw new Error(`uncaught in the page: ${phones.errors.join('\n')}`)
      result.passed += 1
      console.log(`ok      ${file}: ${test.name} (${Date.now() - started} ms)`)
    } catch (error) {
      result.failed += 1
      await phones.screenshot(shots, `${file}-${test.name}`.replace(/[^\w.-]+/g, '-').slice(0, 100))
      console.log(`FAILED  ${file}: ${test.name}\n${error instanceof Error ? error.stack : error}`)
      if (phones.errors.length) console.log(`in the page: ${phones.errors.join('\n')}`)
    } finally {
      await phones.close()
      app.close()
      await service.close()
    }
  }
}

async function main(): Promise<void> {
  const executablePath = findBrowser()
  buildApp()
  mkdirSync(shots, { recursive: true })
  const browser = await chromium.launch({
    executablePath,
    args: [
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
    ],
  })
  const files = readdirSync(import.meta.dirname).filter((name) => name.endsWith('.e2e.ts'))
  await Promise.all(
    Array.from({ length: FILES_AT_ONCE }, async () => {
      for (let file = files.shift(); file; file = files.shift()) await runFile(browser, file)
    }),
  )
  await browser.close()
  console.log(`${result.passed} passed, ${result.failed} failed`)
  process.exit(result.failed || !result.passed ? 1 : 0)
}

void main()
