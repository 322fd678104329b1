import type { Conversation, Message } from '@/core/protocol'
import { nameOf, shownPresence } from '../accounts/accounts'
import { refuse } from '../base/refusal'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import { nextId, type Account, type Chat, type ChatSeat, type StoredMessage, type World } from '../base/world'
import { newestFirst, storeMessage } from './messageStore'
import { messageView } from './messageViews'

/** The chat and the user's place in it. Strangers learn nothing, not even that it exists. */
export function chatOf(world: World, chatId: number, userId: number): { chat: Chat; seat: ChatSeat } {
  const chat = world.chats.get(chatId)
  const seat = chat?.members.get(userId)
  if (!chat || !seat) refuse(404, 'chats.errNotFound', { code: 'not_member' })
  return { chat, seat }
}

export function groupOf(world: World, chatId: number, userId: number): Chat {
  const chat = world.chats.get(chatId)
  if (chat?.kind !== 'group' || !chat.members.has(userId)) refuse(404, 'group.errNotFound')
  return chat
}

export function newSeat(): ChatSeat {
  return { readId: 0, clearedId: null, mutedUntil: null, isPinned: false, manualUnread: false }
}

export function newChat(service: Service, kind: Chat['kind'], memberIds: number[]): Chat {
  const chat: Chat = {
    id: nextId(service.world),
    kind,
    createdAt: service.clock.time(),
    name: '',
    avatar: null,
    description: null,
    ownerId: null,
    admins: new Set(),
    members: new Map(memberIds.map((id) => [id, newSeat()])),
    banned: new Set(),
    invite: null,
    messages: [],
  }
  service.world.chats.set(chat.id, chat)
  return chat
}

export function privateChatBetween(world: World, one: number, other: number): Chat | null {
  for (const chat of world.chats.values()) {
    if (chat.kind === 'private' && chat.members.has(one) && chat.members.has(other)) return chat
  }
  return null
}

export function otherMember(world: World, chat: Chat, userId: number): Account | null {
  if (chat.kind !== 'private' && chat.kind !== 'official') return null
  const otherId = [...chat.members.keys()].find((id) => id !== userId)
  return otherId === undefined ? null : (world.accounts.get(otherId) ?? null)
}

/** A row of the user's chats list. */
export function conversationOf(service: Service, chat: Chat, userId: number): Conversation {
  const { world, clock } = service
  const seat = chat.members.get(userId) ?? newSeat()
  const other = otherMember(world, chat, userId)
  const newest = newestVisible(chat, seat.clearedId ?? 0)
  const sender = newest && world.accounts.get(newest.senderId)
  return {
    id: chat.id,
    type: chat.kind === 'group' ? 'group' : 'private',
    createdAt: chat.createdAt,
    name: chat.kind === 'saved' ? sentence('chats.saved') : other ? nameOf(other) : chat.name,
    avatar: other ? other.user.avatar : chat.avatar,
    description: chat.description,
    otherUser: other && {
      id: other.user.id,
      username: other.user.username,
      displayName: other.user.displayName,
      avatar: other.user.avatar,
      ...shownPresence(service, other),
      isVerified: other.user.isVerified ?? false,
      isSystem: other.kind === 'system',
    },
    memberCount: chat.members.size,
    isOwner: chat.ownerId === userId,
    isSaved: chat.kind === 'saved',
    isService: chat.kind === 'official',
    isPinned: seat.isPinned,
    mutedUntil: clock.running(seat.mutedUntil),
    ...unreadOf(chat, userId, seat),
    manualUnread: seat.manualUnread,
    clearedId: seat.clearedId,
    lastMessage: newest?.content ?? null,
    lastMessageId: newest?.id ?? null,
    lastMessageTime: newest?.createdAt ?? null,
    lastMessageType: newest?.meta?.voice ? 'voice' : (newest?.type ?? null),
    lastSenderId: newest?.senderId ?? null,
    lastSenderName: sender ? nameOf(sender) : null,
  }
}

export function mentions(message: StoredMessage, userId: number): boolean {
  return message.meta?.mentions?.some((mention) => mention.u === userId || mention.e !== undefined) ?? false
}

/** Tells the members of a new message; one socket, the sending one, may be left out. */
export function announceMessage(
  service: Service,
  chat: Chat,
  message: StoredMessage,
  except?: string,
): Message {
  const view = messageView(service, chat, message, null)
  service.live.tell(chat.members.keys(), 'message:new', view, except)
  return view
}

/** A notice of the group, written by the one who acted. */
export function writeGroupLine(service: Service, chat: Chat, actorId: number, content: string): void {
  announceMessage(service, chat, storeMessage(service, chat, { senderId: actorId, type: 'system', content }))
}

function newestVisible(chat: Chat, above: number): StoredMessage | null {
  for (const message of newestFirst(chat.messages, above)) if (!message.isDeleted) return message
  return null
}

function unreadOf(chat: Chat, userId: number, seat: ChatSeat) {
  let unreadCount = 0
  let mentionCount = 0
  for (const message of newestFirst(chat.messages, Math.max(seat.readId, seat.clearedId ?? 0))) {
    if (message.senderId === userId || message.isDeleted) continue
    unreadCount += 1
    if (mentions(message, userId)) mentionCount += 1
  }
  return { unreadCount, mentionCount }
}
