import { keepSame } from '@/core/keepSame'
import type { api } from '@/core/service/api'
import type { connectSocket, disconnectSocket, emit, getSocket } from '@/core/service/socket'
import { createMessageChanges, type MessageChanges } from '@/messaging/messages/messageChanges'
import { newestId, placeConversation } from '@/messaging/messages/messageListRules'
import { withEntry } from '@/messaging/messages/recordById'
import type { Conversation, Message } from '@/messaging/messages/records'
import { stateSetter } from '@/messaging/stateSetter'
import type { ForegroundState } from '@/platform/types'
import { rowAfterRead, type RowNews } from './chatRowRules'
import type { ChatState, ChatStore } from './chatState'
import { createOwnChanges, type OwnChanges } from './ownChanges'

const LIST_REFRESH_MS = 400

export const ignore = () => {}

/** Time, chance and network, so that tests can stand in for them. */
export interface ChatEnv {
  /** Epoch ms. */
  now: () => number
  random: () => number
  /** Does the work after `ms`; the answer calls it off. */
  after: (ms: number, work: () => void) => () => void
  foreground: ForegroundState
  api: Pick<
    typeof api,
    'login' | 'conversations' | 'messagesPage' | 'muteChat' | 'deleteChat' | 'leaveChat' | 'clearChat'
  >
  connectSocket: typeof connectSocket
  disconnectSocket: typeof disconnectSocket
  getSocket: typeof getSocket
  emit: typeof emit
}

type RowsChange = (rows: Conversation[]) => Conversation[]

/** What the parts of the chat store share beside its state. */
export interface ChatCore extends MessageChanges {
  env: ChatEnv
  get: () => ChatStore
  set: (patch: Partial<ChatState>) => void
  /** Conversations whose latest page was loaded in this session. */
  loaded: Set<number>
  /** By conversation: what came after this message may have been missed. */
  catchUpFrom: Map<number, number>
  /** By conversation: how many screens show it. */
  openCounts: Map<number, number>
  /** By conversation: the newest message of others that was reported as seen. */
  seenMarks: Map<number, number>
  /** By conversation: up to this message others have read. */
  readByOthers: Map<number, number>
  /** The message as seen when others were told to have read so far: that news may come before it. */
  asSeen: (message: Message) => Message
  ownChanges: OwnChanges
  /** Conversation lists under way, each with the changes that it may not know of. */
  listJournals: Set<RowsChange[]>
  /**
   * The rows after a change that an event or an action brought. The change is done again to a list that
   * was asked for before it, so it must leave a row alone that knows it already.
   */
  changedRows: (change: RowsChange) => Conversation[]
  changedRow: (id: number, change: (row: Conversation) => Conversation) => Conversation[]
  /** The same after what happened to a message. The whole list follows when the row alone cannot tell. */
  rowsAfter: (id: number, happen: (row: Conversation) => RowNews) => Conversation[]
  /** The user has read up to a message, or all that is known of the conversation. */
  markRead: (id: number, upTo?: number) => void
  /** Asks for the whole list soon; a burst of events costs one request. */
  requestListRefresh: (afterMs?: number) => void
  cancelListRefresh: () => void
  /** The conversation has the focus and the app is in front. */
  isReading: (id: number) => boolean
  /** The messages map with another list for this conversation. */
  messagesWith: (id: number, list: Message[]) => Record<number, Message[]>
}

export function createChatCore(
  env: ChatEnv,
  get: () => ChatStore,
  setState: (patch: Partial<ChatState>) => void,
): ChatCore {
  const listJournals = new Set<RowsChange[]>()
  const readByOthers = new Map<number, number>()
  const set = stateSetter<ChatState>(get, setState)

  function changedRows(change: RowsChange): Conversation[] {
    for (const journal of listJournals) journal.push(change)
    return change(get().conversations)
  }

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

  return {
    env,
    get,
    set,
    loaded: new Set(),
    catchUpFrom: new Map(),
    openCounts: new Map(),
    seenMarks: new Map(),
    readByOthers,
    asSeen(message) {
      const { id, conversationId = 0, senderId, isSeen } = message
      const isNews = !isSeen && senderId === get().user?.id && id <= (readByOthers.get(conversationId) ?? 0)
      return isNews ? { ...message, isSeen: true } : message
    },
    ownChanges: createOwnChanges(env),
    listJournals,
    changedRows,
    changedRow,
    rowsAfter,
    markRead,
    requestListRefresh,
    cancelListRefresh,
    ...createMessageChanges(get, set),
    isReading: (id) => get().activeConversationId === id && env.foreground.isActive(),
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
