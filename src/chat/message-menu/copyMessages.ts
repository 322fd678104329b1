import type { Message } from '@/messaging/messages/records'
import { copyText } from '@/ui/toast/copyText'
import { selectionCopyText } from './messageMenuRules'

/** Puts what was written in them on the clipboard. */
export const copyMessages = (messages: readonly Message[]): Promise<void> =>
  copyText(selectionCopyText(messages))
