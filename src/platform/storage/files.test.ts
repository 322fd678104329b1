import { beforeEach, expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import { files } from './files.js'

/** What lies on the phone, and after how many more steps the system ends the app. */
const phone = vi.hoisted(() => ({ texts: new Map<string, string>(), stepsLeft: Infinity }))

vi.mock('expo-file-system', () => {
  const step = (work: () => void) => {
    if (phone.stepsLeft-- <= 0) throw new Error('The app has ended')
    work()
  }
  class File {
    constructor(
      _folder: string,
      readonly name: string,
    ) {}
    get exists() {
      return phone.texts.has(this.name)
    }
    textSync = () => phone.texts.get(this.name)
    delete = () => phone.texts.delete(this.name)
    write(text: string) {
      step(() => phone.texts.set(this.name, ''))
      step(() => phone.texts.set(this.name, text))
    }
    moveSync(to: File) {
      step(() => phone.texts.delete(to.name))
      step(() => {
        phone.texts.set(to.name, this.textSync() ?? '')
        this.delete()
      })
    }
  }
  return { File, Paths: { document: '' } }
})

beforeEach(() => {
  phone.texts.clear()
  phone.stepsLeft = Infinity
})

it('holds the old text or the new one, wherever a write is cut off', () => {
  const left = [0, 1, 2, 3, 4].map((steps) => {
    files.write('outbox', 'old')
    phone.stepsLeft = steps
    files.write('outbox', 'new')
    phone.stepsLeft = Infinity
    return files.read('outbox')
  })
  expect(left).toEqual(['old', 'old', 'old', 'new', 'new'])
  files.remove('outbox')
  expect([files.read('outbox'), phone.texts.size]).toEqual([null, 0])
})
