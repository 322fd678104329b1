import { detectDirection } from '@/i18n/direction'

const ELLIPSIS = '\u2026'
const MARKS = { ltr: '\u200e', rtl: '\u200f' }
const POP_ISOLATE = '\u2069'

/** The whole text, or as much of it as fits together with an ellipsis. */
export function beginningThatFits(text: string, fits: (part: string) => boolean): string {
  if (fits(text)) return text
  const characters = [...text]
  const beginning = (length: number) => characters.slice(0, length).join('').trimEnd()
  let [shown, tooLong] = [0, characters.length]
  while (tooLong - shown > 1) {
    const middle = (shown + tooLong) >> 1
    if (fits(beginning(middle) + ELLIPSIS)) shown = middle
    else tooLong = middle
  }
  return beginning(shown)
}

/** Stands where the reader comes to the end, and keeps what follows out of the isolates left open. */
export function ellipsisAfter(beginning: string): string {
  const open = beginning.split(/[\u2066-\u2068]/).length - beginning.split(POP_ISOLATE).length
  const last = detectDirection([...beginning].reverse().join(''))
  return ELLIPSIS + MARKS[last] + POP_ISOLATE.repeat(Math.max(0, open))
}
