import type { Conversation, Message } from '@/messaging/messages/records'

export const previewOf = (message: Message) => ({
  lastMessage: message.content,
  lastMessageType: message.type,
  lastMessageTime: message.createdAt,
  lastSenderName: message.senderName,
  lastSenderId: message.senderId,
})

/** A bubble has no id that a row could name. */
export const isPreviewOf = (
  row: Conversation,
  { senderId, createdAt }: Pick<Message, 'senderId' | 'createdAt'>,
) => row.lastSenderId === senderId && row.lastMessageTime === createdAt

export function asRead(row: Conversation): Conversation {
  if (!row.unreadCount && !row.mentionCount && !row.manualUnread) return row
  return { ...row, unreadCount: 0, mentionCount: 0, manualUnread: false }
}

interface Arrival {
  message: Message
  isMine: boolean
  isReading: boolean
  /** Nothing newer is held of the conversation. */
  isNewest: boolean
  /** The row was fetched because of this message, so the service has counted it. */
  isNewRow: boolean
  mentionsMe: boolean
}

/** The service counts neither own messages nor its notices. */
function unreadWith(before: number, { message, isMine, isNewRow }: Arrival): number {
  if (isMine || message.type === 'system') return before
  return isNewRow ? Math.max(1, before) : before + 1
}

/** A row after a new message. The service may have counted it already in the row that it sent. */
export function rowWithMessage(row: Conversation, arrival: Arrival): Conversation {
  const { message, isMine, isReading, isNewest, isNewRow } = arrival
  const isCounted = (row.lastMessageId ?? 0) >= message.id
  if (isCounted && !isNewRow) return isReading ? asRead(row) : row

  const unreadCount = isReading ? 0 : unreadWith(row.unreadCount, arrival)
  const earlierMentions = row.unreadCount > 0 ? row.mentionCount : 0
  const newMentions = arrival.mentionsMe && !isMine && !isNewRow ? 1 : 0
  return {
    ...row,
    unreadCount,
    mentionCount: unreadCount > 0 ? earlierMentions + newMentions : 0,
    ...(isNewest && !isCounted ? previewOf(message) : null),
  }
}
