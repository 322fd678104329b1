import type { User } from '@/core/protocol'
import { nextTempNumber } from './localIds'
import type { Message } from './records'

type Said = Pick<Message, 'tempId' | 'clientId' | 'type' | 'content' | 'meta' | 'createdAt'>

/** What a plain text message leaves empty. */
export const WORDS_ALONE = {
  fileUrl: null,
  fileName: null,
  fileSize: null,
  replyTo: null,
  replyPreview: null,
  forwardedFromName: null,
  albumId: null,
  isDeleted: false,
  isEdited: false,
  isSeen: false,
  listened: false,
} as const

/** What a chat or channel shows of the user's own message until the service confirms it. */
export const localBubble = (user: User, said: Said & Partial<Message>): Message => ({
  id: nextTempNumber(),
  sending: true,
  failed: false,
  senderId: user.id,
  senderUsername: user.username,
  senderName: user.displayName || user.username,
  senderAvatar: user.avatar || null,
  ...WORDS_ALONE,
  ...said,
})
