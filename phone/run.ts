import { readdirSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { bundleApp } from './bundle'
import type { PhoneTest } from './harness'
import { passes } from './passes'

// Usage: npm run phone [-- --no-build] [word in a file or test name ...]

const words = process.argv.slice(2).filter((word) => !word.startsWith('--'))

async function plan(): Promise<PhoneTest[]> {
  const files = readdirSync(import.meta.dirname).filter((name) => name.endsWith('.phone.ts'))
  const planned = await Promise.all(
    files.map(async (file) => {
      const { tests } = (await import(pathToFileURL(path.join(import.meta.dirname, file)).href)) as {
        tests: PhoneTest[]
      }
      return tests.map((test) => ({ ...test, name: `${file}: ${test.name}` }))
    }),
  )
  return planned.flat().filter(({ name }) => words.every((word) => name.includes(word)))
}

async function main(): Promise<void> {
  bundleApp({ reuse: process.argv.includes('--no-build') })
  const tests = await plan()
  let failed = 0
  for (const test of tests) if (!(await passes(test))) failed += 1
  console.log(`${tests.length - failed} passed, ${failed} failed`)
  process.exit(failed || !tests.length ? 1 : 0)
}

void main()
