import assert from 'node:assert/strict'
import { startService } from '../service/startService'
import type { PhoneTest } from './harness'
import { Phone } from './phone'

/** Each test has a service and phones of its own. */
export async function passes({ name, run }: PhoneTest): Promise<boolean> {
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
    for (const phone of phones) console.log(`a phone shows: ${phone.text().slice(-500)}`)
    return false
  } finally {
    for (const phone of phones) phone.end()
    await service.close()
  }
}
