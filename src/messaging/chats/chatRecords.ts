import type { ChatPartner, MessageType, Presence, UserReaction } from '@/core/protocol'
import { isRecord, readId, recordOrNull, textOf as text, textOrNull } from '@/core/unknownValues'
import { nowUtcString } from '@/messaging/messages/messageListRules'
import type { Conversation, Message } from '@/messaging/messages/records'

// What the service sends is made whole before a store holds it. A sound record passes as it is.

const MESSAGE_TYPES: ReadonlySet<unknown> = new Set<MessageType>(['text', 'image', 'video', 'file', 'system'])
const PRESENCES: ReadonlySet<unknown> = new Set<Presence>(['online', 'busy', 'offline'])

const isText = (value: unknown): value is string => typeof value === 'string'
const count = (value: unknown) => (Number(value) > 0 ? Math.floor(Number(value)) : 0)
const isReaction = (value: unknown): value is UserReaction => isRecord(value)

export const readMessageType = (value: unknown): MessageType =>
  MESSAGE_TYPES.has(value) ? (value as MessageType) : 'text'

function isWholeMessage(value: Record<string, unknown>): boolean {
  return (
    typeof value.id === 'number' &&
    typeof value.conversationId === 'number' &&
    typeof value.senderId === 'number' &&
    isText(value.content) &&
    isText(value.senderName) &&
    isText(value.createdAt) &&
    MESSAGE_TYPES.has(value.type) &&
    typeof value.meta === 'object' &&
    typeof value.replyPreview === 'object' &&
    Array.isArray(value.reactions) &&
    value.reactions.every(isRecord)
  )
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
    createdAt: text(value.createdAt) || nowUtcString(),
    fileUrl: textOrNull(value.fileUrl),
    meta: recordOrNull(value.meta),
    replyPreview: recordOrNull(value.replyPreview),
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
