import { later } from '@/core/later'
import { serviceNow } from '@/core/serviceTime'
import type { ChannelEntry, OwnChange, ReadMark, RowWords } from '@/messaging/messages/records'
import { readOutboxText, writeOutboxText } from './outboxFile'
import {
  isForChannel,
  isOutgoing,
  isOwnChange,
  isReadMark,
  parseOutbox,
  rowWordsOf,
  serializeOutbox,
  type Unconfirmed,
} from './outboxRules'

export type Outbox = ReturnType<typeof createOutbox>

/** In a busy group each message moves the mark of what was read, and is known to be read at once. */
const MARKS_MS = 1000

/** All that the user did and nobody has confirmed, one file an account: it outlives the app. */
export function createOutbox(now: () => number, after: (ms: number, work: () => void) => () => void) {
  let held: Unconfirmed[] = []
  /** The same as it was last written. */
  let written: Unconfirmed[] = []
  let owner: number | null = null
  let stopWaiting: (() => void) | null = null

  const storedEntries = (userId: number) => parseOutbox(readOutboxText(userId), now())

  /** Other tabs of the web app keep theirs in the same file: what only they know stays in it. */
  function write(): void {
    stopWaiting?.()
    stopWaiting = null
    if (owner === null || held.length + written.length === 0) return
    const known = new Set([...written, ...held].map(({ clientId }) => clientId))
    const others = storedEntries(owner).filter(({ clientId }) => !known.has(clientId))
    writeOutboxText(owner, serializeOutbox([...others, ...held]))
    written = held
  }

  function hold(entries: Unconfirmed[]): void {
    held = entries
    write()
  }

  function holdMarks(entries: Unconfirmed[]): void {
    held = entries
    stopWaiting ??= after(MARKS_MS, write)
  }

  function drop(isGone: (entry: Unconfirmed) => boolean, keep = hold): void {
    if (held.some(isGone)) keep(held.filter((entry) => !isGone(entry)))
  }

  const messages = () => held.filter(isOutgoing)

  return {
    messages,
    forChannels: (): ChannelEntry[] => held.filter(isForChannel),
    changes: (): OwnChange[] => held.filter(isOwnChange),
    readMarks: (): ReadMark[] => held.filter(isReadMark),
    tempIds: () => new Set(messages().map(({ tempId }) => tempId)),
    has: (entry: Unconfirmed) => held.includes(entry),
    add: (entry: Unconfirmed) => hold([...held, entry]),

    drop,

    markRead(conversationId: number, readUpTo: number): void {
      const mark = { clientId: `read-${conversationId}`, conversationId, readUpTo, at: now() }
      holdMarks([...held.filter(({ clientId }) => clientId !== mark.clientId), mark])
    },

    /** The service knows that so much was read. */
    readIsKnown: (conversationId: number, upTo = Infinity): void =>
      drop(
        (entry) => isReadMark(entry) && entry.conversationId === conversationId && entry.readUpTo <= upTo,
        holdMarks,
      ),

    /** Of the newest message that waits for a conversation. */
    newestWords(conversationId: number): RowWords | undefined {
      const newest = messages().findLast((entry) => entry.conversationId === conversationId)
      return newest && rowWordsOf(newest)
    },

    open(userId: number): void {
      if (owner === userId) return
      owner = userId
      held = storedEntries(userId)
      written = held
    },

    /** The file stays for the next sign-in, unless the account leaves this device. */
    close(dropFile: boolean): void {
      if (stopWaiting) write()
      if (dropFile && owner !== null) writeOutboxText(owner, null)
      owner = null
      held = []
      written = []
    },
  }
}

/** Of the account in front: the chats open and close it, the channels keep theirs in it as well. */
export const outbox = createOutbox(serviceNow, later)
