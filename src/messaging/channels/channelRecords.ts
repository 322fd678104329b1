import type { Message as WireMessage, MessageMeta } from '@/core/protocol'
import { readId, recordOrNull, textOf as text, textOrNull } from '@/core/unknownValues'
import { readMessageType, readQuote } from '@/messaging/chats/chatRecords'
import { withReactionCounts } from '@/messaging/messages/reactionRules'
import type { Message } from '@/messaging/messages/records'

/** Makes whole what the service sent; null for what is no message of a channel. */
export function readChannelMessage(value: unknown, channelId?: number): Message | null {
  const raw = recordOrNull<Record<keyof Message, unknown>>(value)
  const place = readId(raw?.channelId) || channelId
  if (!raw || !readId(raw.id) || !place) return null
  return {
    ...withReactionCounts(raw as unknown as WireMessage),
    id: readId(raw.id),
    channelId: place,
    senderId: readId(raw.senderId),
    senderUsername: text(raw.senderUsername),
    senderName: text(raw.senderName) || text(raw.senderUsername),
    senderAvatar: textOrNull(raw.senderAvatar),
    type: readMessageType(raw.type),
    content: text(raw.content),
    fileUrl: textOrNull(raw.fileUrl),
    fileName: textOrNull(raw.fileName),
    fileSize: typeof raw.fileSize === 'number' ? raw.fileSize : null,
    replyTo: readId(raw.replyTo) || null,
    replyPreview: readQuote(raw.replyPreview),
    forwardedFromName: textOrNull(raw.forwardedFromName),
    albumId: textOrNull(raw.albumId),
    isDeleted: raw.isDeleted === true,
    isEdited: raw.isEdited === true,
    isSeen: raw.isSeen === true,
    listened: raw.listened === true,
    meta: recordOrNull<MessageMeta>(raw.meta),
    createdAt: text(raw.createdAt),
  }
}
