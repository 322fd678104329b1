import { mkdirSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import path from 'node:path'
import type { Browser } from 'playwright-core'
import { startService } from '../service/startService'
import { buildApp, buildFolder, launchBrowser } from './build'
import { Phones, serveApp, type BrowserTest } from './harness'
import { plannedTests, runTests } from './testRun'

// Usage: npm run e2e [-- --no-build | --only-build] [word in a file or test name ...]

const TEST_MS = 120_000
/** Each has two browser pages and a service, which now and then wait for each other. */
const TESTS_AT_ONCE = Math.max(3, availableParallelism())
const root = path.resolve(import.meta.dirname, '..')
const shots = path.join(root, 'test-results')

async function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: NodeJS.Timeout | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`not done after ${ms / 1000} s`)), ms)
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}

/** Each test has a service and phones of its own. */
async function passes(browser: Browser, { name, isLong, run }: BrowserTest): Promise<boolean> {
  const service = await startService({ port: 0 })
  const app = await serveApp(buildFolder, service.url)
  const phones = new Phones(browser, app.url)
  const started = Date.now()
  try {
    const open = phones.open.bind(phones)
    await within(
      isLong ? 2 * TEST_MS : TEST_MS,
      run({ browser, baseUrl: app.url, serviceUrl: service.url, service, open }),
    )
    if (phones.errors.length) throw new Error(`uncaught in the page: ${phones.errors.join('\n')}`)
    console.log(`ok      ${name} (${Date.now() - started} ms)`)
    return true
  } catch (error) {
    await phones.screenshot(shots, name.replace(/[^\w.-]+/g, '-').slice(0, 100))
    console.log(`FAILED  ${name}\n${error instanceof Error ? error.stack : error}`)
    if (phones.errors.length) console.log(`in the page: ${phones.errors.join('\n')}`)
    return false
  } finally {
    await phones.close()
    app.close()
    await service.close()
  }
}

async function main(): Promise<void> {
  buildApp({ reuse: process.argv.includes('--no-build') })
  if (process.argv.includes('--only-build')) return
  mkdirSync(shots, { recursive: true })
  const browser = await launchBrowser()
  const tests = await plannedTests<BrowserTest>(import.meta.dirname, '.e2e.ts')
  tests.sort((a, b) => Number(b.isLong ?? false) - Number(a.isLong ?? false))
  const exitCode = await runTests(tests, TESTS_AT_ONCE, (test) => passes(browser, test))
  await browser.close()
  process.exit(exitCode)
}

void main()
