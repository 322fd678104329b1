import type { OutboxEntry, OwnChange, RowWords } from '@/messaging/messages/records'
import { readOutboxText, writeOutboxText } from './outboxFile'
import { isOwnChange, parseOutbox, rowWordsOf, serializeOutbox, type Unconfirmed } from './outboxRules'

export type Outbox = ReturnType<typeof createOutbox>

/** All that the user asked for and nobody has confirmed, one file an account: it outlives the app. */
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

  const messages = () => held.filter((entry): entry is OutboxEntry => !isOwnChange(entry))

  return {
    messages,
    changes: (): OwnChange[] => held.filter(isOwnChange),
    tempIds: () => new Set(messages().map(({ tempId }) => tempId)),
    has: (entry: Unconfirmed) => held.includes(entry),
    add: (entry: Unconfirmed) => hold([...held, entry]),

    drop(isGone: (entry: Unconfirmed) => boolean): void {
      if (held.some(isGone)) hold(held.filter((entry) => !isGone(entry)))
    },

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
