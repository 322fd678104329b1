import { previewAfterClear, previewOf } from '@/messaging/messages/messageListRules'
import type { Conversation, Message } from '@/messaging/messages/records'

// A row tells of its newest message, which `lastMessageId` names, and counts all up to it. Every rule moves both
// together. While a message of the user's own waits to be sent, the row shows that one instead.

export interface RowNews {
  row: Conversation
  /** Else the service must say how the row is now. */
  isSure: boolean
}

type Written = Pick<Message, 'senderId' | 'createdAt'>

const isShown = (row: Conversation, message: Written | undefined) =>
  !message || (row.lastSenderId === message.senderId && row.lastMessageTime === message.createdAt)

const lastOf = (row: Conversation) => row.lastMessageId ?? 0

const withPreview = (row: Conversation, message: Message): Conversation => ({
  ...row,
  ...previewOf(message),
  lastMessageId: message.id,
})

interface Arrival {
  isMine: boolean
  isRead: boolean
  mentionsMe: boolean
}

/** One of the user's own is with the service. `waiting`: another that they wrote and that is not. */
export function rowAfterSent(row: Conversation, message: Message, waiting: Message | undefined): RowNews {
  if (lastOf(row) >= message.id) return { row, isSure: true }
  const isCovered = waiting !== undefined && isShown(row, waiting)
  return {
    row: isCovered ? { ...row, lastMessageId: message.id } : withPreview(row, message),
    isSure: true,
  }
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

/** `message` as it is held, if it is. */
export function rowAfterEdit(
  row: Conversation,
  { messageId, content }: { messageId: number; content: string },
  message: Message | undefined,
): RowNews {
  const isLast = lastOf(row) === messageId && isShown(row, message)
  return { row: isLast ? { ...row, lastMessage: content } : row, isSure: lastOf(row) >= messageId }
}

interface Deletion {
  messageId: number
  /** As it was, if it was held. */
  message: Message | undefined
  isMine: boolean
  /** The newest message that is left, if that is known. */
  newest: Message | undefined
}

export function rowAfterDeletion(row: Conversation, deletion: Deletion): RowNews {
  const { messageId, message, isMine, newest } = deletion
  const isCountSure = isMine || row.unreadCount === 0
  if (lastOf(row) > messageId || !isShown(row, message)) return { row, isSure: isCountSure }
  if (lastOf(row) < messageId || !newest) return { row, isSure: false }
  return { row: withPreview(row, newest), isSure: isCountSure }
}

/** A bubble went without a message in its place; `rest` is what stays in the list. */
export function rowWithoutBubble(row: Conversation, bubble: Written, rest: Message[]): RowNews {
  if (!isShown(row, bubble)) return { row, isSure: true }
  return { row: { ...row, ...previewAfterClear(rest, row.lastMessageTime) }, isSure: false }
}
