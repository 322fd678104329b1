import { localDigits } from '@/i18n/text'

/** How long a call has run, given in ms: 09:05, and 75:03 after an hour. */
export function formatDuration(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000))
  const parts = [Math.floor(seconds / 60), seconds % 60]
  return localDigits(parts.map((part) => String(part).padStart(2, '0')).join(':'))
}
