import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { clipboard } from '@/platform/clipboard'
import { toast } from '@/ui/toast'
import { selectionCopyText } from './messageMenuRules'

/** Puts what was written in them on the clipboard. */
export async function copyMessages(messages: readonly Message[]): Promise<void> {
  try {
    await clipboard.copy(selectionCopyText(messages))
    toast(t('common.copied'), '📋')
  } catch {
    // Browsers refuse while the page has no focus.
  }
}
