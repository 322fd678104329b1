import { ApiError, isPassing, RETRY_MS } from '@/core/service/apiError'
import { newClientId } from '@/messaging/messages/localIds'
import type { Message, OwnChange } from '@/messaging/messages/records'
import type { ChatCore } from './chatCore'
import { readPage } from './chatRecords'
import { isOwnChange } from './outboxRules'

/** A dead line is noticed within 45 seconds: who is silent for longer on a living one has refused. */
export const SILENCE_MS = 60_000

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

export type OwnChanges = ReturnType<typeof createOwnChanges>

/**
 * The user's edits and deletions until the service tells of them. They show at once; what was sent on a dead line,
 * or by an app that was closed, goes out again on the next one.
 */
export function createOwnChanges(
  core: Pick<ChatCore, 'env' | 'get' | 'outbox' | 'changeMessage' | 'upToDate'>,
) {
  const { env, get, outbox } = core
  let connection = 0

  const changeOf = (messageId: number) => outbox.changes().find((change) => change.messageId === messageId)

  function end(messageId: number): void {
    outbox.drop((entry) => isOwnChange(entry) && entry.messageId === messageId)
  }

  function tell(change: OwnChange): boolean {
    const { conversationId, messageId, content } = change
    const isTold =
      content === null
        ? env.emit('message:delete', { messageId, conversationId })
        : env.emit('message:edit', { messageId, conversationId, content })
    if (isTold) lookLater(SILENCE_MS, change, true)
    return isTold
  }

  function lookLater(ms: number, change: OwnChange, isRefused: boolean): void {
    const startedIn = connection
    env.after(ms, () => {
      if (connection === startedIn && get().socketConnected) void lookAfter(change, isRefused)
    })
  }

  /** Nobody has told of it: asks how the message stands, and ends the change unless it can still be made. */
  async function lookAfter(change: OwnChange, isRefused: boolean): Promise<void> {
    if (!outbox.has(change)) return
    const { conversationId, messageId, before } = change
    let message: Message | undefined
    /** The same with what has happened to it since it was asked for. */
    let shown: Message | undefined
    try {
      const asking = env.api
        .messagesPage(conversationId, { after: messageId - 1, peek: true })
        .then((page) => readPage(page, conversationId).filter(({ id }) => id === messageId))
      shown = (await core.upToDate(conversationId, asking))[0]
      message = (await asking)[0]
    } catch (error) {
      // Refused: the chat is not the user's any more.
      if (!(error instanceof ApiError) || isPassing(error)) return lookLater(RETRY_MS, change, isRefused)
    }
    if (!outbox.has(change)) return
    // Another text is a newer one, from another device.
    if (message && !isRefused && before.includes(message.content)) {
      tell(change)
      return
    }
    end(messageId)
    if (shown) core.changeMessage(conversationId, messageId, () => shown)
  }

  return {
    /** null deletes the message, which is given as it is held. false when there is no connection. */
    make(conversationId: number, messageId: number, content: string | null, held?: Message): boolean {
      const earlier = changeOf(messageId)
      const at = env.now()
      const change: OwnChange = {
        clientId: newClientId(env.random, at),
        conversationId,
        messageId,
        content,
        before: [...(earlier?.before ?? []), ...(held ? [held.content] : [])],
        wasEdited: earlier?.wasEdited ?? held?.isEdited ?? false,
        at,
      }
      if (!tell(change)) return false
      end(messageId)
      outbox.add(change)
      return true
    },

    sendAgain(): void {
      connection += 1
      for (const change of outbox.changes()) {
        // Nothing can have overtaken a deletion.
        if (change.content === null) tell(change)
        else void lookAfter(change, false)
      }
    },

    /** A history page, as the service wrote it, shows which of them it has though its event was lost. */
    forgetArrived(page: Message[]): void {
      for (const { messageId, content } of outbox.changes()) {
        const message = page.find(({ id }) => id === messageId)
        if (message && (message.isDeleted || message.content === content)) end(messageId)
      }
    },

    /** The message as the user has left it. */
    asLeft(message: Message): Message {
      const change = changeOf(message.id)
      if (!change || message.isDeleted) return message
      const { content } = change
      if (content === null) return tombstone(message)
      return message.content === content ? message : { ...message, content, isEdited: true }
    },

    /** The service has told how the message is now; the answer is what the user had asked for. */
    settle(messageId: number, content: string | null): OwnChange | undefined {
      const change = changeOf(messageId)
      if (!change) return undefined
      const { content: wanted, before } = change
      // An earlier edit says nothing of the edit or deletion after it.
      const isEarlier =
        content !== null && content !== wanted && (wanted === null || before.indexOf(content) > 0)
      if (!isEarlier) end(messageId)
      return change
    },
  }
}
