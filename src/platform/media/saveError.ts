import type { SaveErrorCode } from '@/platform/types'

export class SaveError extends Error {
  constructor(readonly code: SaveErrorCode) {
    super(code)
  }
}

/** What a lost line is called by the phone's own network code. */
const LOST_LINE = /resolve host|connect|time-?out|timed out|reset|closed|unreachable|end of stream|abort|ssl/i

/** Why a file could not be saved, from what the package says of it. */
export function saveErrorOf(failure: unknown): SaveError {
  if (failure instanceof SaveError) return failure
  const words = String(failure)
  const status = Number(/HTTP (\d{3})/.exec(words)?.[1])
  if (status) return refusedSave(status)
  return new SaveError(LOST_LINE.test(words) ? 'ERR_SAVE_NETWORK' : 'ERR_SAVE_FAILED')
}

/** How a download that the service answered with `status` has failed. */
export const refusedSave = (status: number): SaveError =>
  new SaveError(status === 404 || status === 410 ? 'ERR_SAVE_GONE' : 'ERR_SAVE_FAILED')
