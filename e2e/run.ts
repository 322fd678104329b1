import { mkdirSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Browser } from 'playwright-core'
import { startService } from '../service/startService'
import { buildApp, buildFolder, launchBrowser } from './build'
import { Phones, serveApp, type BrowserTest } from './harness'

// Usage: npm run e2e [-- --no-build] [word in a file or test name ...]

const TEST_MS = 120_000
const FILES_AT_ONCE = 3
const root = path.resolve(import.meta.dirname, '..')
const shots = path.join(root, 'test-results')

const words = process.argv.slice(2).filter((word) => !word.startsWith('--'))
const result = { passed: 0, failed: 0 }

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
    const app = await serveApp(buildFolder, service.url)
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
  buildApp({ reuse: process.argv.includes('--no-build') })
  mkdirSync(shots, { recursive: true })
  const browser = await launchBrowser()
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
