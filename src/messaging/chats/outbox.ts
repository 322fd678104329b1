import type { OwnChange, ReadMark, RowWords } from '@/messaging/messages/records'
import { readOutboxText, writeOutboxText } from './outboxFile'
import {
  isOutgoing,
  isOwnChange,
  isReadMark,
  parseOutbox,
  rowWordsOf,
  serializeOutbox,
  type Unconfirmed,
} from './outboxRules'

export type Outbox = ReturnType<typeof createOutbox>

/** All that the user did and nobody has confirmed, one file an account: it outlives the app. */
export function createOutbox(now: () => number) {
  let held: Unconfirmed[] = []
  let owner: number | null = null

  const storedEntries = (userId: number) => parseOutbox(readOutboxText(userId), now())

  /** Other tabs of the web app keep theirs in the same file: what only they know stays in it. */
  function hold(entries: Unconfirmed[]): void {
    const known = new Set([...held, ...entries].map(({ clientId }) => clientId))
    held = entries
    if (owner === null) return
    const others = storedEntries(owner).filter(({ clientId }) => !known.has(clientId))
    writeOutboxText(owner, serializeOutbox([...others, ...held]))
  }

  function drop(isGone: (entry: Unconfirmed) => boolean): void {
    if (held.some(isGone)) hold(held.filter((entry) => !isGone(entry)))
  }

  const messages = () => held.filter(isOutgoing)

  return {
    messages,
    changes: (): OwnChange[] => held.filter(isOwnChange),
    readMarks: (): ReadMark[] => held.filter(isReadMark),
    tempIds: () => new Set(messages().map(({ tempId }) => tempId)),
    has: (entry: Unconfirmed) => held.includes(entry),
    add: (entry: Unconfirmed) => hold([...held, entry]),

    drop,

    markRead(conversationId: number, readUpTo: number): void {
      const mark = { clientId: `read-${conversationId}`, conversationId, readUpTo, at: now() }
      hold([...held.filter(({ clientId }) => clientId !== mark.clientId), mark])
    },

    /** The service knows that so much was read. */
    readIsKnown: (conversationId: number, upTo = Infinity): void =>
      drop((entry) => isReadMark(entry) && entry.conversationId === conversationId && entry.readUpTo <= upTo),

    /** Of the newest message that waits for a conversation. */
    newestWords(conversationId: number): RowWords | undefined {
      const newest = messages().findLast((entry) => entry.conversationId === conversationId)
      return newest && rowWordsOf(newest)
    },

    open(userId: number): void {
      if (owner === userId) return
      owner = userId
      held = storedEntries(userId)
    },

    /** The file stays for the next sign-in, unless the account leaves this device. */
    close(dropFile: boolean): void {
      if (dropFile && owner !== null) writeOutboxText(owner, null)
      owner = null
      held = []
    },
  }
}
