import { mapChanged } from '@/core/keepSame'
import { serviceNow } from '@/core/serviceTime'
import { newerSeen } from '@/i18n/format'
import { isPendingMessage, newestShown } from '@/messaging/messages/messageListRules'
import type { Conversation, GoneMark, Message } from '@/messaging/messages/records'
import { isVoiceNote } from '@/messaging/messages/voiceWave'

/** The row as the list shows it: with what waits to be sent over an older last message. */
export function shownRow(row: Conversation): Conversation {
  const { unsent, lastMessageTime } = row
  return unsent && unsent.lastMessageTime >= (lastMessageTime ?? '') ? { ...row, ...unsent } : row
}

type RowPreview = Pick<
  Conversation,
  'lastMessage' | 'lastMessageType' | 'lastMessageTime' | 'lastSenderName' | 'lastSenderId' | 'lastMessageId'
>

const previewOf = (message: Message): RowPreview => ({
  lastMessage: message.content,
  lastMessageType: isVoiceNote(message) ? 'voice' : message.type,
  lastMessageTime: message.createdAt,
  lastSenderName: message.senderName,
  lastSenderId: message.senderId,
  lastMessageId: message.id,
})

// A row tells of its newest message, which `lastMessageId` names, and counts all up to it. Every rule moves both
// together.

export interface RowNews {
  row: Conversation
  /** Else the service must say how the row is now. */
  isSure: boolean
}

const lastOf = (row: Conversation) => row.lastMessageId ?? 0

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
  if (isRead) return rowAfterRead(last < message.id ? { ...row, ...previewOf(message) } : row, message.id)
  if (last === message.id) return { row, isSure: true }
  const next = { ...row, ...previewOf(message) }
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
  return { row: { ...row, ...previewOf(newest) }, isSure: isCountSure }
}

const NO_PREVIEW = { lastMessage: null, lastMessageType: null, lastSenderName: null, lastSenderId: null }

export function previewAfterClear(list: Message[], fallbackTime: string | null): RowPreview {
  const shown = newestShown(list)
  if (!shown) return { ...NO_PREVIEW, lastMessageTime: fallbackTime, lastMessageId: null }
  return previewOf(shown)
}

export function rowAfterClear(
  row: Conversation,
  kept: Message[],
  myId: number | undefined,
  reading: boolean,
): Conversation {
  const isUnread = (message: Message) =>
    !isPendingMessage(message) && message.senderId !== myId && message.type !== 'system' && !message.isDeleted
  return {
    ...row,
    ...previewAfterClear(kept, row.lastMessageTime),
    unreadCount: reading ? 0 : kept.filter(isUnread).length,
    manualUnread: false,
  }
}

/** The service may still preview what was cleared here. */
export function scrubClearedRows(
  rows: Conversation[],
  cleared: Readonly<Record<number, number>>,
): Conversation[] {
  return mapChanged(rows, (row) => {
    const mark = cleared[row.id]
    return mark && row.lastMessageId && row.lastMessageId <= mark
      ? rowAfterClear(row, [], undefined, true)
      : row
  })
}

/** A list asked for before a conversation was dropped must not bring it back. */
export function withoutGoneSince(
  rows: Conversation[],
  gone: Readonly<Record<number, GoneMark>>,
  since: number,
): Conversation[] {
  const kept = rows.filter((row) => !((gone[row.id]?.at ?? -Infinity) > since))
  return kept.length === rows.length ? rows : kept
}

/** When the person went offline, as far as the event tells; null: nothing to note. */
export function offlineSeenAt(
  isOnline: boolean,
  lastSeen: string | null | undefined,
  wasOnline: boolean,
  now = serviceNow(),
): string | null {
  if (isOnline) return null
  return lastSeen || (wasOnline ? new Date(now).toISOString() : null)
}

export function withLastSeen(rows: Conversation[], seenAt: Readonly<Record<number, string>>): Conversation[] {
  return mapChanged(rows, (row) => {
    const other = row.otherUser
    const learned = other ? seenAt[other.id] : undefined
    if (!other || !learned) return row
    const lastSeen = newerSeen(other.lastSeen, learned) ?? null
    return lastSeen === other.lastSeen ? row : { ...row, otherUser: { ...other, lastSeen } }
  })
}
