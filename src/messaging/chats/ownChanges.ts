import type { Message } from '@/messaging/messages/records'
import type { ChatEnv } from './chatCore'

export const tombstone = (message: Message): Message => ({
  ...message,
  isDeleted: true,
  content: '',
  fileUrl: null,
  fileName: null,
  fileSize: null,
  reactions: [],
  meta: null,
})

interface OwnChange {
  conversationId: number
  messageId: number
  /** The new text; null for a deletion. */
  content: string | null
  /** The message as it was, if it is held. */
  before: Message | undefined
}

export type OwnChanges = ReturnType<typeof createOwnChanges>

/**
 * The user's edits and deletions until the service tells of them. A line can be dead for a minute before anybody
 * notices: what was sent on it goes out again on the next one.
 */
export function createOwnChanges({ emit }: Pick<ChatEnv, 'emit'>) {
  const waiting = new Map<number, OwnChange>()

  const tell = ({ conversationId, messageId, content }: OwnChange): boolean =>
    content === null
      ? emit('message:delete', { messageId, conversationId })
      : emit('message:edit', { messageId, conversationId, content })

  return {
    /** false when there is no connection. */
    send(change: OwnChange): boolean {
      if (!tell(change)) return false
      const before = waiting.get(change.messageId)?.before ?? change.before
      waiting.set(change.messageId, { ...change, before })
      return true
    },

    sendAgain(): void {
      for (const change of waiting.values()) tell(change)
    },

    /** A message of the service as the user has left it. */
    asLeft(message: Message): Message {
      const change = waiting.get(message.id)
      if (!change) return message
      const { content } = change
      if (message.isDeleted || message.content === content) {
        waiting.delete(message.id)
        return message
      }
      return content === null ? tombstone(message) : { ...message, content, isEdited: true }
    },

    /** The service has told how the message is now; the answer is what the user had asked for. */
    settle(messageId: number, content: string | null): OwnChange | undefined {
      const change = waiting.get(messageId)
      // An earlier edit says nothing of the deletion after it.
      if (content === null || change?.content !== null) waiting.delete(messageId)
      return change
    },

    forget: () => waiting.clear(),
  }
}
