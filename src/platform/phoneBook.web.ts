import { files } from './files'
import type { PhoneBook, PhoneBookPermission, RawPhoneBookEntry } from './types'

/** A browser has no phone book; one may be laid into its storage under this name. */
const FILE = 'tavik-phonebook'

interface StoredBook {
  permission: PhoneBookPermission
  entries: RawPhoneBookEntry[]
}

function storedBook(): StoredBook | null {
  try {
    const book = JSON.parse(files.read(FILE) ?? 'null') as Partial<StoredBook> | null
    return book && { permission: book.permission ?? 'undetermined', entries: book.entries ?? [] }
  } catch {
    return null
  }
}

export const phoneBook: PhoneBook = {
  permission: async () => storedBook()?.permission ?? 'blocked',
  async ask() {
    const book = storedBook()
    if (!book) return 'blocked'
    if (book.permission !== 'undetermined') return book.permission
    files.write(FILE, JSON.stringify({ ...book, permission: 'granted' }))
    return 'granted'
  },
  async read() {
    const book = storedBook()
    if (book?.permission !== 'granted') throw new Error('contacts_unavailable')
    return book.entries
  },
}
