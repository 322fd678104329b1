import type { ChatPartner, MessageType, Presence, ReplyPreview, UserReaction } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { isRecord, readId, recordOrNull, textOf as text, textOrNull } from '@/core/unknownValues'
import { nowUtcString } from '@/i18n/format'
import type { Conversation, Message } from '@/messaging/messages/records'

// What the service sends is made whole before a store holds it. A whole record passes as it is.

const MESSAGE_TYPES: ReadonlySet<unknown> = new Set<MessageType>(['text', 'image', 'video', 'file', 'system'])
const PRESENCES: ReadonlySet<unknown> = new Set<Presence>(['online', 'busy', 'offline'])

const isText = (value: unknown): value is string => typeof value === 'string'
const count = (value: unknown) => (Number(value) > 0 ? Math.floor(Number(value)) : 0)
const isTextOrNone = (value: unknown) => value === undefined || value === null || isText(value)
const isReaction = (value: unknown): value is UserReaction => isRecord(value) && isText(value.emoji)

export const readMessageType = (value: unknown): MessageType =>
  MESSAGE_TYPES.has(value) ? (value as MessageType) : 'text'

function isWholeQuote(value: unknown): boolean {
  return value === null || (isRecord(value) && isText(value.content) && isText(value.senderName))
}

function isWholeMessage(value: Record<string, unknown>): boolean {
  const { fileUrl, fileName, senderAvatar, forwardedFromName } = value
  return (
    typeof value.id === 'number' &&
    typeof value.conversationId === 'number' &&
    typeof value.senderId === 'number' &&
    isText(value.content) &&
    isText(value.senderName) &&
    isText(value.createdAt) &&
    MESSAGE_TYPES.has(value.type) &&
    typeof value.meta === 'object' &&
    [fileUrl, fileName, senderAvatar, forwardedFromName].every(isTextOrNone) &&
    isWholeQuote(value.replyPreview) &&
    Array.isArray(value.reactions) &&
    value.reactions.every(isReaction)
  )
}

export function readQuote(value: unknown): ReplyPreview | null {
  if (!isRecord(value)) return null
  return {
    id: readId(value.id),
    senderName: text(value.senderName),
    type: readMessageType(value.type),
    content: text(value.content),
    isDeleted: value.isDeleted === true,
  }
}

/** null when it names no message of a chat. */
export function readMessage(value: unknown, chatId?: number): Message | null {
  if (!isRecord(value)) return null
  const id = readId(value.id)
  const conversationId = readId(value.conversationId) || chatId
  if (!id || !conversationId) return null
  if (isWholeMessage(value)) return value as unknown as Message
  return {
    ...(value as unknown as Message),
    id,
    conversationId,
    senderId: readId(value.senderId),
    senderUsername: text(value.senderUsername),
    senderName: text(value.senderName) || text(value.senderUsername),
    content: text(value.content),
    type: readMessageType(value.type),
    createdAt: text(value.createdAt) || nowUtcString(serviceNow()),
    senderAvatar: textOrNull(value.senderAvatar),
    fileUrl: textOrNull(value.fileUrl),
    fileName: textOrNull(value.fileName),
    forwardedFromName: textOrNull(value.forwardedFromName),
    meta: recordOrNull(value.meta),
    replyPreview: readQuote(value.replyPreview),
    reactions: Array.isArray(value.reactions) ? value.reactions.filter(isReaction) : [],
  }
}

/** As the event writes them: the person stands in `user_id`. */
export const readReactions = (list: { emoji: string; user_id: number }[]): UserReaction[] =>
  list.filter(isRecord).map((item) => ({ emoji: text(item.emoji), userId: readId(item.user_id) }))

/** A history page in rising ids. */
export function readPage(value: unknown, chatId: number): Message[] {
  const items: unknown[] = Array.isArray(value) ? value : []
  return items.flatMap((item) => readMessage(item, chatId) ?? []).sort((a, b) => a.id - b.id)
}

function readPartner(value: unknown): ChatPartner | null {
  if (!isRecord(value) || !readId(value.id)) return null
  return {
    ...(value as unknown as ChatPartner),
    id: readId(value.id),
    username: text(value.username),
    displayName: text(value.displayName),
    avatar: textOrNull(value.avatar),
    isOnline: value.isOnline === true,
    status: PRESENCES.has(value.status) ? (value.status as Presence) : 'offline',
    lastSeen: textOrNull(value.lastSeen),
  }
}

function readConversation(value: unknown): Conversation | null {
  if (!isRecord(value) || !readId(value.id)) return null
  return {
    ...(value as unknown as Conversation),
    id: readId(value.id),
    type: value.type === 'group' ? 'group' : 'private',
    createdAt: text(value.createdAt),
    name: text(value.name),
    avatar: textOrNull(value.avatar),
    description: textOrNull(value.description),
    otherUser: readPartner(value.otherUser),
    memberCount: count(value.memberCount),
    isPinned: value.isPinned === true,
    mutedUntil: textOrNull(value.mutedUntil),
    unreadCount: count(value.unreadCount),
    mentionCount: count(value.mentionCount),
    manualUnread: value.manualUnread === true,
    clearedId: readId(value.clearedId) || null,
    lastMessage: textOrNull(value.lastMessage),
    lastMessageId: readId(value.lastMessageId) || null,
    lastMessageTime: textOrNull(value.lastMessageTime),
    lastSenderId: readId(value.lastSenderId) || null,
    lastSenderName: textOrNull(value.lastSenderName),
  }
}

export function readConversations(value: unknown): Conversation[] {
  const items: unknown[] = Array.isArray(value) ? value : []
  return items.flatMap((item) => readConversation(item) ?? [])
}
