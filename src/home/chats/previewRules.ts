import { decodeEmojiTokens } from '@/chat/texts/messageTextRules'
import { serviceNoticeText } from '@/chat/texts/serviceNoticeText'
import { forOneLine } from '@/core/textCut'
import { detectDirection, type Direction, writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'
import { systemEventText, type SystemEventText } from '@/messaging/messages/systemEventText'
import type { IconName } from '@/ui/iconPaths'

export interface Preview {
  text: string
  icon?: IconName
}

const MEETING_LINK = /\/meet\/[a-z]{3}-[a-z]{4}-[a-z]{3}/i
const GAME_LINK = /\/games\/[A-Z0-9]{6}/

const CALL_ICONS = {
  call_started: 'phone',
  call_ended: 'phone-off',
  call_missed: 'phone-missed',
  text: undefined,
} as const satisfies Record<SystemEventText['kind'], IconName | undefined>

function leadingEmoji(): RegExp | null {
  try {
    // Whole emoji with their joiners, tones and tags. As a literal it would keep an engine that does not know
    // the property from loading the file.
    const parts = ['\\s', '\\p{Extended_Pictographic}', '[\\u{1f3fb}-\\u{1f3ff}]', '[\\u{e0020}-\\u{e007f}]']
    return new RegExp(`^(?:${parts.join('|')}|\\u200d|\\ufe0f)+`, 'u')
  } catch {
    return null
  }
}

const LEADING_EMOJI = leadingEmoji()

/** Emoji lead in too many messages to tell one from another; those that say nothing else keep them. */
function withoutLeadingEmoji(text: string): string {
  return (LEADING_EMOJI && text.replace(LEADING_EMOJI, '')) || text
}

function textPreview({ lastMessage, isService, otherUser }: Conversation): Preview {
  const written = lastMessage ?? ''
  const told = isService || otherUser?.isSystem ? serviceNoticeText(written) : written
  const text = decodeEmojiTokens(told)
  const icon = MEETING_LINK.test(text) ? 'video' : GAME_LINK.test(text) ? 'gamepad' : undefined
  const shown = icon ? (text.split('\n')[0] ?? '') : text
  return { text: withoutLeadingEmoji(shown).trim(), icon }
}

function previewOf(conv: Conversation): Preview {
  switch (conv.lastMessageType) {
    case 'system': {
      const { text, kind } = systemEventText(conv.lastMessage)
      return { text, icon: CALL_ICONS[kind] }
    }
    case 'image':
      return { text: t('chat.photo'), icon: 'image' }
    case 'video':
      return { text: t('chat.video'), icon: 'video' }
    case 'file':
      return { text: t('chat.file'), icon: 'attach' }
    case 'voice':
      return { text: t('chat.voice') }
    default:
      return textPreview(conv)
  }
}

function emptyText({ type, isSaved, memberCount }: Conversation): string {
  if (type === 'group') return tp('chat.memberCount', memberCount || 0)
  return isSaved ? t('chat.savedHint') : t('chats.startConversation')
}

/** The last message of a chat in one line, or what stands in its place. */
export function preview(conv: Conversation): Preview {
  const { text, icon } = previewOf(conv)
  return { text: forOneLine(text) || emptyText(conv), icon }
}

const MENTIONED = /(^|\s)@\S+/g

/** As in the bubble, a mentioned name has no say: it may stand in another script than the sentence. */
export const previewDirection = (text: string): Direction =>
  detectDirection(text.replace(MENTIONED, ''), writtenDir(text))
