import assert from 'node:assert/strict'
import { readdirSync } from 'node:fs'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { startService } from '../service/startService'
import { bundleApp } from './bundle'
import type { PhoneTest } from './harness'
import { Phone } from './phone'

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

/** Each test has a service and phones of its own. */
async function passes({ name, run }: PhoneTest): Promise<boolean> {
  const service = await startService({ port: 0 })
  const phones: Phone[] = []
  const started = Date.now()
  try {
    await run({
      service,
      phone(storage) {
        const phone = new Phone(service.url, storage)
        phones.push(phone)
        return phone
      },
    })
    for (const { errors } of phones) assert.deepEqual(errors, [])
    console.log(`ok      ${name} (${Date.now() - started} ms)`)
    return true
  } catch (error) {
    console.log(`FAILED  ${name}\n${error instanceof Error ? error.stack : error}`)
    return false
  } finally {
    for (const phone of phones) phone.end()
    await service.close()
  }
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
