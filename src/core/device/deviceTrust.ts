import { readDeviceTrust, writeDeviceTrust } from '@/core/session/heldAccounts'
import { addNote, type DeviceTrustBook, isNote, noteFor, notesOf, parseBook } from './deviceTrustRules'

let book: Promise<DeviceTrustBook> | null = null
let lastWrite: Promise<void> = Promise.resolve()

/** Each update builds on the one asked for before it. */
function currentBook(): Promise<DeviceTrustBook> {
  book ??= readDeviceTrust().then(parseBook, () => ({}))
  return book
}

/** One write after the other, so that the latest book is the one that stays. */
function store(next: DeviceTrustBook): void {
  lastWrite = lastWrite.then(() => writeDeviceTrust(JSON.stringify(next))).catch(() => {})
}

export async function deviceTrustNotes(): Promise<string[]> {
  return notesOf(await currentBook())
}

export async function deviceTrustNote(userId: number | null): Promise<string | null> {
  return noteFor(await currentBook(), userId)
}

/** Done when later reads see the note; the store follows. */
export async function rememberDeviceTrust(userId: number | null, note: unknown): Promise<void> {
  if (!userId || !isNote(note)) return
  book = currentBook().then((before) => {
    const next = addNote(before, userId, note, Date.now())
    store(next)
    return next
  })
  await book
}
