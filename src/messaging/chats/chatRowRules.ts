import { rowPreviewOf } from '@/messaging/messages/messageListRules'
import type { Conversation, Message } from '@/messaging/messages/records'

// A row tells of its newest message, which `lastMessageId` names, and counts all up to it. Every rule moves both
// together.

export interface RowNews {
  row: Conversation
  /** Else the service must say how the row is now. */
  isSure: boolean
}

const lastOf = (row: Conversation) => row.lastMessageId ?? 0

const withPreview = (row: Conversation, message: Message): Conversation => ({
  ...row,
  ...rowPreviewOf(message),
  lastMessageId: message.id,
})

interface Arrival {
  isMine: boolean
  isRead: boolean
  mentionsMe: boolean
}

export function rowAfterMessage(row: Conversation, message: Message, arrival: Arrival): RowNews {
  const { isMine, isRead, mentionsMe } = arrival
  const last = lastOf(row)
  // Late: nobody knows whether the row has counted it.
  if (last > message.id) return { row, isSure: isMine }
  if (isRead) return rowAfterRead(last < message.id ? withPreview(row, message) : row, message.id)
  if (last === message.id) return { row, isSure: true }
  const next = withPreview(row, message)
  if (isMine) return { row: next, isSure: true }
  const mentionCount = (row.unreadCount > 0 ? row.mentionCount : 0) + Number(mentionsMe)
  return { row: { ...next, unreadCount: row.unreadCount + 1, mentionCount }, isSure: true }
}

/** The user has read up to a message, here or on another device. */
export function rowAfterRead(row: Conversation, upTo: number): RowNews {
  if (!row.unreadCount && !row.mentionCount && !row.manualUnread) return { row, isSure: true }
  if (lastOf(row) > upTo) return { row, isSure: false }
  return { row: { ...row, unreadCount: 0, mentionCount: 0, manualUnread: false }, isSure: true }
}

export function rowAfterEdit(
  row: Conversation,
  { messageId, content }: { messageId: number; content: string },
): RowNews {
  const isLast = lastOf(row) === messageId
  return {
    row: isLast ? { ...row, lastMessage: content } : row,
    // It may have mentioned the user and does so no more.
    isSure: lastOf(row) >= messageId && row.mentionCount === 0,
  }
}

interface Deletion {
  messageId: number
  isMine: boolean
  /** The newest message that is left, if that is known. */
  newest: Message | undefined
}

export function rowAfterDeletion(row: Conversation, deletion: Deletion): RowNews {
  const { messageId, isMine, newest } = deletion
  const isCountSure = isMine || row.unreadCount === 0
  if (lastOf(row) > messageId) return { row, isSure: isCountSure }
  if (lastOf(row) < messageId || !newest) return { row, isSure: false }
  return { row: withPreview(row, newest), isSure: isCountSure }
}
