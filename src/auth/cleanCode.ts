import { asciiDigits } from '@/i18n/digits'

const LENGTH = 6
const ALONE = new RegExp(`(?<![0-9])[0-9]{${LENGTH}}(?![0-9])`)

/** The one-time code in what was typed, or in a whole message that was pasted: six ASCII digits at most. */
export function cleanCode(input: string): string {
  const text = asciiDigits(input)
  return ALONE.exec(text)?.[0] ?? text.replace(/[^0-9]/g, '').slice(0, LENGTH)
}
