import { CHANNEL_FILE_ERRORS, CHANNEL_SEND_ERRORS, codeKey } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'

/** Refusals over the socket that no repetition changes. */
export const CHANNEL_FINAL_REFUSALS: ReadonlySet<string> = new Set([
  'forbidden',
  'not_member',
  'empty',
  'invalid',
])

/** The same for a message sent over REST. */
export function restSendIsFinal(status: number, code: string | null): boolean {
  if (status === 403) return !code || code === 'missing_permission'
  return status === 400 || status === 404
}

export const sendRefusalKey = (code: string | null | undefined, hasFile: boolean): TextKey | null =>
  codeKey(hasFile ? CHANNEL_FILE_ERRORS : CHANNEL_SEND_ERRORS, code)
