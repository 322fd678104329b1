import { botCardOf, cardTitle } from '@/bots/music/musicCardRules'
import { forOneLine } from '@/core/textCut'
import { t } from '@/i18n/text'
import { audioKindOf, titleFromFileName } from '@/media/trackRules'
import type { Message } from '@/messaging/messages/records'
import { systemEventText } from '@/messaging/messages/systemEventText'
import { decodeEmojiTokens } from './messageTextRules'

/** A message in one line. */
export function replySnippet(message: Message): string {
  const { type, fileName } = message
  if (message.isDeleted) return t('chat.deleted')
  if (type === 'image') return `🖼 ${t('chat.photo')}`
  if (type === 'video') return t('msg.video')
  const audio = audioKindOf(message)
  if (audio === 'voice') return t('msg.voice')
  if (audio === 'music') return `🎵 ${titleFromFileName(fileName) || t('chat.audioFile')}`
  if (type === 'file') return `📎 ${fileName || t('chat.file')}`
  // Its message only says that there is one.
  const card = botCardOf(message)
  return card ? `🎵 ${cardTitle(card)}` : forOneLine(decodeEmojiTokens(message.content))
}

/** A system message in one line. */
export function systemLabel(message: Pick<Message, 'content' | 'senderName'>): string {
  const { text, kind } = systemEventText(message.content, message.senderName)
  return kind === 'text' ? text : `📞 ${text}`
}
