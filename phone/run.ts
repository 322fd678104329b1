import { plannedTests, runTests } from '../e2e/testRun'
import { bundleApp } from './bundle'
import type { PhoneTest } from './harness'
import { passes } from './passes'

// Usage: npm run phone [-- --no-build | --only-build] [word in a file or test name ...]

/** They mostly wait for one another. */
const TESTS_AT_ONCE = 3

async function main(): Promise<void> {
  bundleApp({ reuse: process.argv.includes('--no-build') })
  if (process.argv.includes('--only-build')) return
  const tests = await plannedTests<PhoneTest>(import.meta.dirname, '.phone.ts')
  process.exit(await runTests(tests, TESTS_AT_ONCE, passes))
}

void main()
