import type { RawPhoneBookEntry } from '@/platform/types'

const QUOTED = /^[^:]*;ENCODING=QUOTED-PRINTABLE/i
/** As "item1.TEL;TYPE=CELL:0912…". */
const PROPERTY = /^(?:[\w-]+\.)?(\w+)([^:]*):(.*)$/s

/** Long values go on in the next line. */
function wholeLines(text: string): string[] {
  const lines: string[][] = []
  let isOpen = false
  for (const line of text.split(/\r\n?|\n/)) {
    const last = lines.at(-1)
    const isFolded = !isOpen && /^[ \t]/.test(line)
    const parts: string[] = last && (isOpen || isFolded) ? last : []
    if (parts !== last) lines.push(parts)
    isOpen = line.endsWith('=') && QUOTED.test(parts[0] ?? line)
    parts.push(line.slice(isFolded ? 1 : 0, isOpen ? -1 : undefined))
  }
  return lines.map((parts) => parts.join(''))
}

/** Older phones write every Persian letter as "=D8=B3". */
function decoded(value: string): string {
  try {
    return decodeURIComponent(value.replaceAll('%', '%25').replace(/=([\da-f]{2})/gi, '%$1'))
  } catch {
    return value
  }
}

const plain = (value: string) =>
  value.replace(/\\(.)/g, (_, sign: string) => (/n/i.test(sign) ? ' ' : sign)).trim()

/** The people in a file of contacts, as phones and address books write it. */
export function readVCards(text: string): RawPhoneBookEntry[] {
  const people: RawPhoneBookEntry[] = []
  for (const line of wholeLines(text)) {
    const [, name = '', parameters = '', raw = ''] = PROPERTY.exec(line) ?? []
    const value = QUOTED.test(`${parameters}:`) ? decoded(raw) : raw
    const person = people.at(-1)
    const property = name.toUpperCase()
    if (property === 'BEGIN') people.push({ firstName: '', lastName: '', name: '', numbers: [] })
    else if (!person) continue
    else if (property === 'FN') person.name = plain(value)
    else if (property === 'TEL') person.numbers.push(plain(value).replace(/^tel:/i, ''))
    else if (property === 'N') {
      const [lastName = '', firstName = ''] = value.split(/(?<!\\);/).map(plain)
      Object.assign(person, { firstName, lastName })
    }
  }
  return people
}
