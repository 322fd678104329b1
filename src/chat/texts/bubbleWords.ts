import { botCardOf } from '@/bots/music/musicCardRules'
import { formatClock } from '@/i18n/format'
import { t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { albumCaptionRow } from './albumRules'
import { decodeEmojiTokens, mediaCaption } from './messageTextRules'
import { replySnippet } from './replySnippet'

const STATES = {
  failed: 'chat.sendFailed',
  sending: 'chat.stateSending',
  sent: 'chat.stateSent',
  seen: 'chat.stateSeen',
} as const

interface Spoken {
  message: Message
  album?: Message[]
  contentIsCaption?: boolean
}

function contentWords({ message, album, contentIsCaption = false }: Spoken): string {
  if (message.type === 'text' && !message.isDeleted && !botCardOf(message))
    return decodeEmojiTokens(message.content)
  const captioned = (album && albumCaptionRow(album)) ?? message
  const caption = message.isDeleted ? '' : decodeEmojiTokens(mediaCaption(captioned, contentIsCaption))
  return [replySnippet(message), caption].filter(Boolean).join(t('bots.listJoiner'))
}

/** A message as it is read out. `state`: how far one of the user's own has come. */
export function bubbleWords(spoken: Spoken, sender: string, state: keyof typeof STATES | null): string {
  const { message } = spoken
  const parts = [
    state ? t('common.you') : sender,
    contentWords(spoken),
    formatClock(message.createdAt),
    message.isEdited && !message.isDeleted && t('chat.edited'),
    state && t(STATES[state]),
  ]
  return parts.filter(Boolean).join(t('bots.listJoiner'))
}
