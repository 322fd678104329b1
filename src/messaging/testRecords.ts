import type { User } from '@/core/protocol'
import { WORDS_ALONE } from '@/messaging/messages/localBubble'
import type { Conversation, Message } from '@/messaging/messages/records'

// Whole records for tests and samples, which then name only what they are about.

export const aMessage = (more: Partial<Message> & { id: number }): Message => ({
  conversationId: 1,
  senderId: 2,
  senderUsername: 'sara',
  senderName: 'Sara',
  senderAvatar: null,
  type: 'text',
  content: `text ${more.id}`,
  ...WORDS_ALONE,
  reactions: [],
  meta: null,
  createdAt: '2025-01-01 10:00:00',
  ...more,
})

export const aConversation = (more: Partial<Conversation> & { id: number }): Conversation => ({
  type: 'private',
  createdAt: '2024-01-01 10:00:00',
  name: `Chat ${more.id}`,
  avatar: null,
  description: null,
  otherUser: {
    id: 2,
    username: 'sara',
    displayName: 'Sara',
    avatar: null,
    isOnline: false,
    status: 'offline',
    lastSeen: null,
  },
  memberCount: 2,
  isOwner: false,
  isSaved: false,
  isService: false,
  isPinned: false,
  mutedUntil: null,
  unreadCount: 0,
  mentionCount: 0,
  manualUnread: false,
  clearedId: null,
  lastMessage: null,
  lastMessageId: null,
  lastMessageTime: '2025-01-01 10:00:00',
  lastMessageType: null,
  lastSenderId: null,
  lastSenderName: null,
  ...more,
})

export const aUser = (more: Partial<User> & { id: number }): User => ({
  username: `user${more.id}`,
  displayName: `User ${more.id}`,
  bio: null,
  avatar: null,
  banner: null,
  status: 'online',
  phone: null,
  email: null,
  mustChangePassword: false,
  awaitingApproval: false,
  needsContact: false,
  contactDeadline: null,
  abroadStatus: null,
  findByPhone: 'everyone',
  callPrivacy: 'everyone',
  groupAddPrivacy: 'friends',
  phoneVisibility: 'nobody',
  dmPrivacy: 'everyone',
  friendRequestPrivacy: 'everyone',
  readReceipts: true,
  pokes: true,
  contactJoinNotify: true,
  ...more,
})

/** The same random numbers for the same seed. */
export function numbersFrom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
