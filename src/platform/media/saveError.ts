import type { SaveErrorCode } from '@/platform/types'

export class SaveError extends Error {
  constructor(readonly code: SaveErrorCode) {
    super(code)
  }
}

/** How a download that the service answered with `status` has failed. */
export const refusedSave = (status: number): SaveError =>
  new SaveError(status === 404 || status === 410 ? 'ERR_SAVE_GONE' : 'ERR_SAVE_FAILED')
