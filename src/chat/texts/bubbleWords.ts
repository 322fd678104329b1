import { formatClock } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { decodeEmojiTokens } from './messageTextRules'
import { replySnippet } from './replySnippet'

const STATES = {
  failed: 'chat.sendFailed',
  sending: 'chat.stateSending',
  sent: 'chat.stateSent',
  seen: 'chat.stateSeen',
} as const

/** A message as it is read out. `state`: how far one of the user's own has come. */
export function bubbleWords(message: Message, sender: string, state: keyof typeof STATES | null): string {
  const isText = message.type === 'text' && !message.isDeleted
  const parts = [
    state ? t('common.you') : sender,
    isText ? decodeEmojiTokens(message.content) : replySnippet(message),
    formatClock(message.createdAt),
    message.isEdited && !message.isDeleted && t('chat.edited'),
    state && t(STATES[state]),
  ]
  return parts.filter(Boolean).join(t('bots.listJoiner'))
}
