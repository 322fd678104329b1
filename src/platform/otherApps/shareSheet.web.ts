import type { ShareSheet } from '@/platform/types'
import { clipboard } from './clipboard'

export const shareSheet: ShareSheet = {
  async share(text) {
    if (!navigator.share) {
      await clipboard.copy(text)
      return 'copied'
    }
    try {
      await navigator.share({ text })
    } catch (error) {
      // Closing the sheet is no failure.
      if (!(error instanceof DOMException) || error.name !== 'AbortError') throw error
    }
    return 'shared'
  },
}
