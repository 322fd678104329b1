import type { Session, User } from '@/core/protocol'
import type { Conversation, GoneMark, Message, OutgoingMessage } from '@/messaging/messages/records'
import type { Typing } from '@/messaging/typists'

export type ChatStatus = 'booting' | 'signedIn' | 'signedOut' | 'switching'

export interface ChatState {
  status: ChatStatus
  user: User | null
  /** Always sorted. */
  conversations: Conversation[]
  /** They have come since the user signed in; else an empty list means nothing. */
  listLoaded: boolean
  /** By conversation: confirmed messages in rising `id`, then the pending bubbles. */
  messages: Record<number, Message[]>
  /** By conversation; a missing entry means that nobody has asked yet. */
  hasOlder: Record<number, boolean>
  loadingOlder: Record<number, boolean>
  typing: Typing
  /** The conversation whose screen has the focus. */
  activeConversationId: number | null
  /** Conversations dropped locally. */
  gone: Record<number, GoneMark>
  /** By conversation: messages up to this id are hidden. */
  cleared: Record<number, number>
  /** By user: last-seen times learned from presence events. */
  lastSeenAt: Record<number, string>
  socketConnected: boolean
}

export interface ChatActions {
  bootstrap: () => Promise<void>
  login: (identifier: string, password: string) => Promise<void>
  completeSignIn: (session: Pick<Session, 'token' | 'user'>, password?: string) => Promise<void>
  applyUser: (user: User) => void
  goOnline: () => void
  logout: (options?: { revoked?: boolean }) => Promise<void>
  /** true when that account is in front; false when no session is held for it. */
  switchAccount: (userId: number) => Promise<boolean>
  /** true when the sign-in screen now shows for a new account. */
  beginAddAccount: () => Promise<boolean>
  removeAccount: (userId: number) => Promise<void>

  fetchConversations: () => Promise<void>
  openConversation: (conversationId: number) => Promise<void>
  /** Asks for the messages of a chat whose screen is about to come, which takes longer to be made. */
  loadAhead: (conversationId: number) => void
  closeConversation: (conversationId: number) => void
  /** The answer takes the focus back. */
  focusConversation: (conversationId: number) => () => void
  loadOlder: (conversationId: number) => Promise<void>

  sendText: (conversationId: number, text: string, replyTo?: number | null) => void
  sendMessage: (conversationId: number, message: OutgoingMessage) => void
  retryMessage: (conversationId: number, tempId: string) => void
  discardMessage: (conversationId: number, tempId: string) => void

  /** true when the edit was sent. */
  editMessage: (conversationId: number, messageId: number, text: string) => boolean
  deleteMessage: (conversationId: number, messageId: number) => void
  reactToMessage: (conversationId: number, messageId: number, emoji: string) => void
  forwardMessage: (message: Message, conversationIds: number[]) => void
  markVoicePlayed: (conversationId: number, messageId: number) => void
  setTyping: (conversationId: number, typing: boolean) => void
  /** 0 minutes unmute, null mutes for ever. */
  muteConversation: (conversationId: number, minutes: number | null) => Promise<void>
  deleteConversation: (conversationId: number) => Promise<void>
  leaveGroup: (conversationId: number) => Promise<void>
  /** true when cleared; a failure has been shown already. */
  clearHistory: (conversationId: number, options?: { forEveryone?: boolean }) => Promise<boolean>
}

export type ChatStore = ChatState & ChatActions

export const emptyChatState: Omit<ChatState, 'status'> = {
  user: null,
  conversations: [],
  listLoaded: false,
  messages: {},
  hasOlder: {},
  loadingOlder: {},
  typing: {},
  activeConversationId: null,
  gone: {},
  cleared: {},
  lastSeenAt: {},
  socketConnected: false,
}
