import type { Conversation, Message } from '@/core/protocol'
import { clip, singleSpaced } from '@/core/textCut'
import { isVoiceNote } from '@/messaging/messages/voiceWave'

type NoticeKind = 'text' | 'image' | 'video' | 'album' | 'voice' | 'file' | 'sticker' | 'other'

/** An incoming message as the phone's side shows it. */
export interface MessageNotice {
  conversationId: number
  messageId: string
  senderId: string
  senderName: string
  /** '' when there is none. */
  senderAvatar: string
  isGroup: boolean
  groupName: string
  kind: NoticeKind
  preview: string
  /** Epoch ms. */
  sentAt: number
}

const PREVIEW_MAX = 200

type Kind = Pick<Message, 'albumId' | 'meta'> & { type: string }

export function messageKind(message: Kind): NoticeKind {
  if (isVoiceNote(message)) return 'voice'
  const { type, albumId } = message
  switch (type) {
    case 'image':
    case 'video':
      return albumId ? 'album' : type
    case 'audio':
      return 'voice'
    case 'text':
    case 'file':
    case 'sticker':
      return type
    default:
      return 'other'
  }
}

interface NoticeContext {
  myId: number
  muted: boolean
  now: number
  avatarUrl(path: string | null): string | null
  nameOf(userId: number, fallback: string): string
}

/** null when the message is none of the user's business now. */
export function messageNoticeFrom(
  message: Message,
  conversation: Conversation | undefined,
  { myId, muted, now, avatarUrl, nameOf }: NoticeContext,
): MessageNotice | null {
  const { conversationId, senderId, type } = message
  if (!conversationId || senderId === myId || muted || message.isDeleted) return null
  if (type === 'system' || conversation?.isSaved) return null
  const kind = messageKind(message)
  const readable = conversation && !conversation.isService && (kind === 'text' || kind === 'album')
  const isGroup = conversation?.type === 'group'
  return {
    conversationId,
    messageId: String(message.id),
    senderId: String(senderId),
    senderName: nameOf(senderId, message.senderName || message.senderUsername || ''),
    senderAvatar: avatarUrl(message.senderAvatar) ?? '',
    isGroup,
    groupName: (isGroup && conversation.name) || '',
    kind,
    preview: readable ? clip(singleSpaced(message.content || ''), PREVIEW_MAX) : '',
    sentAt: now,
  }
}
