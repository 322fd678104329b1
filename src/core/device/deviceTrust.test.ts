import { beforeEach, expect, test, vi } from 'vitest'
import { addNote, type DeviceTrustBook, noteFor, notesOf, parseBook } from './deviceTrustRules'

test('an eleventh user pushes out the oldest note', () => {
  let book: DeviceTrustBook = {}
  for (let id = 1; id <= 11; id += 1) book = addNote(book, id, `note ${id}`, id * 100)
  expect(notesOf(book)).toHaveLength(10)
  expect(notesOf(book)[0]).toBe('note 11')
  expect(noteFor(book, 1)).toBeNull()
  const renewed = addNote(book, 2, 'newer', 5000)
  expect(notesOf(renewed)[0]).toBe('newer')
  expect(notesOf(renewed)).toHaveLength(10)
})

test('only notes of 1 to 300 characters are kept', () => {
  const book = addNote({}, 7, 'n'.repeat(300), 1)
  expect(noteFor(book, 7)).toHaveLength(300)
  for (const note of ['', 'n'.repeat(301), 7, null]) expect(addNote(book, 7, note, 2)).toBe(book)
})

test('reads any stored text', () => {
  for (const text of [null, '', '{', '[1]', 'null', '7']) expect(parseBook(text)).toEqual({})
  const book = parseBook('{"3":{"note":"c"},"4":{"note":"d","at":5},"5":null,"6":{"note":9}}')
  expect(notesOf(book)).toEqual(['d', 'c'])
})

const store = vi.hoisted(() => ({ text: null as string | null, writes: [] as (() => void)[] }))
vi.mock('@/core/session/heldAccounts', () => ({
  readDeviceTrust: async () => store.text,
  writeDeviceTrust: (text: string) =>
    new Promise<void>((done) => {
      store.writes.push(() => {
        store.text = text
        done()
      })
    }),
}))

beforeEach(() => {
  vi.resetModules()
  store.text = null
  store.writes = []
})

test('a slow write never buries a later one', async () => {
  const { rememberDeviceTrust, deviceTrustNotes } = await import('./deviceTrust')
  await Promise.all([rememberDeviceTrust(1, 'one'), rememberDeviceTrust(2, 'two')])
  expect((await deviceTrustNotes()).sort()).toEqual(['one', 'two'])
  for (let write = 0; write < 2; write += 1) {
    await vi.waitFor(() => expect(store.writes).toHaveLength(1))
    store.writes.shift()?.()
  }
  expect(notesOf(parseBook(store.text)).sort()).toEqual(['one', 'two'])
})
