import { keepSame } from '@/core/keepSame'
import type { api } from '@/core/service/api'
import type { connectSocket, disconnectSocket, emit, endIfSilent, getSocket } from '@/core/service/socket'
import { createMessageChanges, type MessageChanges } from '@/messaging/messages/messageChanges'
import { newestId } from '@/messaging/messages/messageListRules'
import { withEntry, withoutEntry } from '@/messaging/messages/recordById'
import type { Conversation, Message } from '@/messaging/messages/records'
import { newsOver } from '@/messaging/newsOver'
import { stateSetter } from '@/messaging/stateSetter'
import type { ForegroundState } from '@/platform/types'
import { placeConversation } from './chatOrderRules'
import { rowAfterRead, type RowNews } from './chatRowRules'
import type { ChatState, ChatStore } from './chatState'
import type { Outbox } from './outbox'
import { createOwnChanges, type OwnChanges } from './ownChanges'

const LIST_REFRESH_MS = 400

export const ignore = () => {}

/** Time, chance, network and what waits for it, so that tests can stand in for them. */
export interface ChatEnv {
  /** Epoch ms. */
  now: () => number
  random: () => number
  /** Does the work after `ms`; the answer calls it off. */
  after: (ms: number, work: () => void) => () => void
  foreground: ForegroundState
  outbox: Outbox
  api: Pick<
    typeof api,
    'login' | 'conversations' | 'messagesPage' | 'muteChat' | 'deleteChat' | 'leaveChat' | 'clearChat'
  >
  connectSocket: typeof connectSocket
  disconnectSocket: typeof disconnectSocket
  getSocket: typeof getSocket
  emit: typeof emit
  endIfSilent: typeof endIfSilent
}

/** How far a conversation is loaded and read in this session. */
interface Progress {
  /** Its latest page was loaded. */
  isLoaded: boolean
  /** What came after this message may have been missed. */
  catchUpFrom: number | null
  /** The history load under way: one at a time, whoever asks meanwhile waits for it. */
  loading: Promise<void> | null
  /** The newest message of others that was reported as seen. */
  seenUpTo: number
  /** Up to this message others have read. */
  readByOthers: number
}

type RowsChange = (rows: Conversation[]) => Conversation[]

/** What the parts of the chat store share beside its state. */
export interface ChatCore extends MessageChanges {
  env: ChatEnv
  get: () => ChatStore
  set: (patch: Partial<ChatState>) => void
  outbox: Outbox
  ownChanges: OwnChanges
  progress: Map<number, Progress>
  progressOf: (id: number) => Progress
  /** Gives up what is held of a conversation; the answer takes it out of the state as well. */
  forgetConversation: (id: number) => Partial<ChatState>
  /** By conversation: how many screens show it. */
  openCounts: Map<number, number>
  /** The message as seen when others were told to have read so far: that news may come before it. */
  asSeen: (message: Message) => Message
  /** What events and actions change in the rows. */
  rowNews: ReturnType<typeof newsOver<Conversation[]>>
  /** The rows after such a change. */
  changedRows: (change: RowsChange) => Conversation[]
  changedRow: (id: number, change: (row: Conversation) => Conversation) => Conversation[]
  /** The same after what happened to a message. The whole list follows when the row alone cannot tell. */
  rowsAfter: (id: number, happen: (row: Conversation) => RowNews) => Conversation[]
  /** The row with what waits to be sent now. */
  withUnsent: (row: Conversation) => Conversation
  /** The user has read up to a message, or all that is known of the conversation. */
  markRead: (id: number, upTo?: number) => void
  /** Tells the service so, as far as there is a connection. */
  tellSeen: (id: number, messageId: number) => void
  /** Asks for the whole list soon; a burst of events costs one request. */
  requestListRefresh: (afterMs?: number) => void
  cancelListRefresh: () => void
  /** All that was written is here. */
  isWhole: (id: number) => boolean
  /** Somebody looks at the whole of it: what has not come yet has not been read. */
  isReading: (id: number) => boolean
  /** The messages map with another list for this conversation. */
  messagesWith: (id: number, list: Message[]) => Record<number, Message[]>
}

export function createChatCore(
  env: ChatEnv,
  get: () => ChatStore,
  setState: (patch: Partial<ChatState>) => void,
): ChatCore {
  const rowNews = newsOver<Conversation[]>()
  const progress = new Map<number, Progress>()
  const { outbox } = env
  const set = stateSetter<ChatState>(get, setState)
  const messageChanges = createMessageChanges(get, set)

  function progressOf(id: number): Progress {
    const known = progress.get(id)
    if (known) return known
    const none = {
      isLoaded: false,
      catchUpFrom: null,
      loading: null,
      seenUpTo: 0,
      readByOthers: 0,
    }
    progress.set(id, none)
    return none
  }

  function forgetConversation(id: number): Partial<ChatState> {
    progress.delete(id)
    const { messages, hasOlder, loadingOlder, typing, cleared } = get()
    return {
      messages: withoutEntry(messages, id),
      hasOlder: withoutEntry(hasOlder, id),
      loadingOlder: withoutEntry(loadingOlder, id),
      typing: withoutEntry(typing, id),
      cleared: withoutEntry(cleared, id),
    }
  }

  const changedRows = (change: RowsChange): Conversation[] => rowNews.noted(change)(get().conversations)

  let cancelRefresh: (() => void) | null = null

  function requestListRefresh(afterMs = LIST_REFRESH_MS): void {
    cancelRefresh ??= env.after(afterMs, () => {
      cancelRefresh = null
      get().fetchConversations().catch(ignore)
    })
  }

  function cancelListRefresh(): void {
    cancelRefresh?.()
    cancelRefresh = null
  }

  const changedRow: ChatCore['changedRow'] = (id, change) => changedRows((rows) => withRow(rows, id, change))

  const rowsAfter: ChatCore['rowsAfter'] = (id, happen) =>
    changedRow(id, (row) => {
      const news = happen(row)
      if (!news.isSure) requestListRefresh()
      return keepSame(row, news.row)
    })

  function markRead(id: number, upTo?: number): void {
    const { conversations, messages } = get()
    const readUpTo = upTo ?? Math.max(newestId(messages[id]), rowOf(conversations, id)?.lastMessageId ?? 0)
    set({ conversations: rowsAfter(id, (row) => rowAfterRead(row, readUpTo)) })
  }

  function tellSeen(id: number, messageId: number): void {
    if (env.emit('message:seen', { conversationId: id, messageId })) progressOf(id).seenUpTo = messageId
  }

  function withUnsent(row: Conversation): Conversation {
    const unsent = keepSame(row.unsent, outbox.newestWords(row.id))
    return unsent === row.unsent ? row : { ...row, unsent }
  }

  function isWhole(id: number): boolean {
    const { isLoaded, catchUpFrom } = progressOf(id)
    return isLoaded && catchUpFrom === null
  }

  function asSeen(message: Message): Message {
    const { id, conversationId = 0, senderId, isSeen } = message
    const isNews = !isSeen && senderId === get().user?.id && id <= progressOf(conversationId).readByOthers
    return isNews ? { ...message, isSeen: true } : message
  }

  return {
    env,
    get,
    set,
    outbox,
    ownChanges: createOwnChanges({ env, get, outbox, ...messageChanges }),
    progress,
    progressOf,
    forgetConversation,
    openCounts: new Map(),
    asSeen,
    rowNews,
    changedRows,
    changedRow,
    rowsAfter,
    withUnsent,
    markRead,
    tellSeen,
    requestListRefresh,
    cancelListRefresh,
    ...messageChanges,
    isWhole,
    isReading: (id) => get().activeConversationId === id && env.foreground.isActive() && isWhole(id),
    messagesWith: (id, list) => withEntry(get().messages, id, list),
  }
}

export const rowOf = (rows: Conversation[], id: number): Conversation | undefined =>
  rows.find((row) => row.id === id)

export function withRow(
  rows: Conversation[],
  id: number,
  change: (row: Conversation) => Conversation,
): Conversation[] {
  const index = rows.findIndex((row) => row.id === id)
  const row = rows[index]
  const next = row && change(row)
  return !next || next === row ? rows : placeConversation(rows, index, next)
}
