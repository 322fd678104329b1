import { askForFiles } from '@/platform/media/fileDialog.web'
import { files } from '@/platform/storage/files'
import type { PhoneBook, RawPhoneBookEntry } from '@/platform/types'
import { readVCards } from './vCard'

/** What the user has picked, as a browser has no phone book of its own. */
const FILE = 'tavik-phonebook.json'

interface ContactPicker {
  select(fields: string[], options: { multiple: boolean }): Promise<{ name?: string[]; tel?: string[] }[]>
}

/** Phones let the user choose among their contacts; elsewhere there is a file of them. */
async function pick(): Promise<RawPhoneBookEntry[]> {
  const { contacts } = navigator as { contacts?: ContactPicker }
  if (contacts) {
    const people = await contacts.select(['name', 'tel'], { multiple: true })
    return people.map(({ name, tel }) => ({
      firstName: '',
      lastName: '',
      name: name?.[0] ?? '',
      numbers: tel ?? [],
    }))
  }
  const chosen = await askForFiles({ accept: '.vcf,text/vcard', multiple: true })
  return (await Promise.all(chosen.map((file) => file.text()))).flatMap(readVCards)
}

function picked(): RawPhoneBookEntry[] | null {
  try {
    const people: unknown = JSON.parse(files.read(FILE) ?? 'null')
    return Array.isArray(people) ? people : null
  } catch {
    return null
  }
}

const permission: PhoneBook['permission'] = async () => (picked() ? 'granted' : 'undetermined')

export const phoneBook: PhoneBook = {
  permission,
  async ask() {
    const people = await pick().catch(() => [])
    if (people.length > 0) files.write(FILE, JSON.stringify(people))
    return permission()
  },
  async read() {
    const people = picked()
    if (!people) throw new Error('contacts_unavailable')
    return people
  },
}
