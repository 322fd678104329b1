import { isRecord, parseJson, recordOrNull } from '@/core/unknownValues'

/** The newest trust note of each user who signed in here, by user id. */
export type DeviceTrustBook = Readonly<Record<string, { note: string; at: number }>>

const MAX_NOTES = 10
const NOTE_LENGTH = 300

export function isNote(value: unknown): value is string {
  return typeof value === 'string' && value.length > 0 && value.length <= NOTE_LENGTH
}

export function parseBook(text: string | null): DeviceTrustBook {
  const entries = Object.entries(recordOrNull(parseJson(text)) ?? {})
  const book: Record<string, { note: string; at: number }> = {}
  for (const [userId, entry] of entries) {
    if (isRecord(entry) && isNote(entry.note)) book[userId] = { note: entry.note, at: Number(entry.at) || 0 }
  }
  return book
}

function newest(book: DeviceTrustBook) {
  // Entries come in ascending order of ids, and the sort keeps it for equal times.
  return Object.entries(book)
    .sort(([, a], [, b]) => b.at - a.at)
    .slice(0, MAX_NOTES)
}

export function addNote(book: DeviceTrustBook, userId: number, note: unknown, at: number): DeviceTrustBook {
  if (!isNote(note)) return book
  return Object.fromEntries(newest({ ...book, [userId]: { note, at } }))
}

export function notesOf(book: DeviceTrustBook): string[] {
  return newest(book).map(([, entry]) => entry.note)
}

export function noteFor(book: DeviceTrustBook, userId: number | null): string | null {
  return userId === null ? null : (book[userId]?.note ?? null)
}
