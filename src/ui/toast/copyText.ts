import { t } from '@/i18n/text'
import { clipboard } from '@/platform/otherApps/clipboard'
import { toast } from './toast'

/** Puts a text on the clipboard and says so. */
export async function copyText(text: string, done = t('common.copied')): Promise<void> {
  try {
    await clipboard.copy(text)
    toast(done, '📋')
  } catch {
    // Browsers refuse while the page has no focus.
  }
}
