import type {
  Conversation as WireConversation,
  GifItem,
  Message as WireMessage,
  ReactionCount,
  SendMessage,
  UserReaction,
} from '@/core/protocol'

/** What a row of the chats list shows of a message. */
export interface RowWords extends Pick<WireConversation, 'lastMessage' | 'lastMessageType'> {
  lastMessageTime: string
}

/** A row of the chats list as the service tells it. */
export interface Conversation extends WireConversation {
  /** The user's newest message that waits to be sent; `shownRow` draws it over the last one. */
  unsent?: RowWords
}

/** A message as the stores hold it: the service's record, or a local bubble with a negative `id`. */
export interface Message extends Omit<WireMessage, 'reactions'> {
  /** Names a local bubble and its outbox entry; messages from the service have none. */
  tempId?: string
  /** A send is under way or waits for the connection. */
  sending?: boolean
  failed?: boolean
  /** "timeout", "server", or the service's error word. */
  failReason?: string | null
  /** Refused for good: the bubble can only be discarded. */
  final?: boolean
  /** Chats: one item per person and emoji. */
  reactions?: UserReaction[]
  /** Channels. */
  reactionCounts?: ReactionCount[]
}

/** What "message:send" carries; `gifMeta` only draws the local bubble and is never sent. */
export type OutboxPayload = SendMessage & { gifMeta?: Partial<GifItem> & { pending?: true } }

export interface OutboxEntry {
  clientId: string
  tempId: string
  conversationId: number
  payload: OutboxPayload
  /** Creation time, epoch ms. */
  at: number
  /** In memory only: a send of this entry awaits its acknowledgement. */
  inFlight?: boolean
}

/** What the user has written in a channel. */
export interface ChannelEntry {
  clientId: string
  tempId: string
  channelId: number
  conversationId?: undefined
  message: OutgoingMessage
  /** Epoch ms. */
  at: number
}

/** An edit or a deletion of the user's own that the service has not told of yet. */
export interface OwnChange {
  clientId: string
  conversationId: number
  messageId: number
  /** The new text; null for a deletion. */
  content: string | null
  /** What the message said before, the newest last. */
  before: string[]
  wasEdited: boolean
  /** Epoch ms. */
  at: number
}

/** Up to where the user has read a conversation, while the service may not know it. */
export interface ReadMark {
  clientId: string
  conversationId: number
  readUpTo: number
  /** Epoch ms. */
  at: number
}

/** What a screen hands to `sendMessage`. */
export interface OutgoingMessage extends Partial<
  Pick<
    OutboxPayload,
    | 'clientId'
    | 'type'
    | 'fileUrl'
    | 'fileName'
    | 'fileSize'
    | 'replyTo'
    | 'forwardedFromName'
    | 'albumId'
    | 'voice'
    | 'gif'
    | 'gifMeta'
  >
> {
  content: string
}

export type SendOutcome =
  { kind: 'sent'; message: Message } | { kind: 'refused'; reason: string } | { kind: 'retry'; reason: string }

export type GoneReason = 'left' | 'deleted' | 'removed' | 'banned'

/** Why and when (`monotonicNow`) a conversation was dropped locally. */
export interface GoneMark {
  reason: GoneReason
  at: number
}
