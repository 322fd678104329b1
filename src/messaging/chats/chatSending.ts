import { t } from '@/i18n/text'
import {
  confirmSent,
  isPendingMessage,
  makeTempId,
  newClientId,
  nowUtcString,
  previewOf,
  quoteAfterClear,
  withoutBubble,
} from '@/messaging/messages/messageListRules'
import type { Message, OutboxEntry } from '@/messaging/messages/records'
import { toast } from '@/ui/toast/toast'
import { withRow, type ChatCore } from './chatCore'
import { readMessage } from './chatRecords'
import { rowAfterSent, rowWithoutBubble } from './chatRowRules'
import type { ChatActions } from './chatState'
import { readOutboxText, writeOutboxText } from './outboxFile'
import {
  ackOutcome,
  bubbleFromEntry,
  parseOutbox,
  payloadOf,
  SEND_ACK_MS,
  serializeOutbox,
  wirePayload,
} from './outboxRules'

export type ChatSending = ReturnType<typeof createSending>

/** The outbox keeps every message until the service has it or refuses it for good. */
export function createSending(core: ChatCore) {
  const { env, get, set } = core
  let outbox: OutboxEntry[] = []
  let owner: number | null = null

  /** Other tabs of the web app keep their messages in the same file: what only they know stays in it. */
  function setOutbox(entries: OutboxEntry[]): void {
    const known = new Set([...outbox, ...entries].map(({ clientId }) => clientId))
    outbox = entries
    if (owner === null) return
    const others = storedEntries(owner).filter(({ clientId }) => !known.has(clientId))
    writeOutboxText(owner, serializeOutbox([...others, ...outbox]))
  }

  const storedEntries = (userId: number) => parseOutbox(readOutboxText(userId), env.now())

  function dropEntries(isGone: (entry: OutboxEntry) => boolean): void {
    if (outbox.some(isGone)) setOutbox(outbox.filter((entry) => !isGone(entry)))
  }

  function changeBubble(entry: OutboxEntry, change: Partial<Message>): void {
    const list = get().messages[entry.conversationId]
    const index = list?.findLastIndex((message) => message.tempId === entry.tempId) ?? -1
    const bubble = list?.[index]
    if (!list || !bubble) return
    set({ messages: core.messagesWith(entry.conversationId, list.with(index, { ...bubble, ...change })) })
  }

  function sendFromOutbox(entry: OutboxEntry): void {
    const socket = env.getSocket()
    if (!socket?.connected || entry.inFlight || !outbox.includes(entry)) return
    entry.inFlight = true
    const payload = wirePayload(entry.payload)
    socket.timeout(SEND_ACK_MS).emit('message:send', payload, (error: unknown, answer: unknown) => {
      entry.inFlight = false
      // Settled meanwhile, or its session is over.
      if (!outbox.includes(entry)) return
      // The connection went before the answer came: the next one sends it again.
      if (error && !env.getSocket()?.connected) return
      settleAnswer(entry, error, answer)
    })
  }

  function settleAnswer(entry: OutboxEntry, error: unknown, answer: unknown): void {
    const outcome = ackOutcome(error, answer)
    if (outcome.kind === 'sent') {
      settleSent(entry.tempId, entry.clientId, outcome.message)
      return
    }
    const failure = { sending: false, failed: true, failReason: outcome.reason }
    if (outcome.kind === 'retry') {
      changeBubble(entry, failure)
      return
    }
    dropEntries((other) => other === entry)
    changeBubble(entry, { ...failure, final: true })
    if (outcome.reason === 'blocked') toast(t('chat.blockedSend'), '⛔')
  }

  /** The service has the message, whether its answer, an event or both say so. */
  function settleSent(tempId: unknown, clientId: unknown, sent: unknown): void {
    const isIt = (entry: OutboxEntry) =>
      (!!clientId && entry.clientId === clientId) || (!!tempId && entry.tempId === tempId)
    const entry = outbox.find(isIt)
    const message = readMessage(sent, entry?.conversationId)
    const id = message?.conversationId
    if (!message || !id) return
    dropEntries(isIt)

    const bubbleId = typeof tempId === 'string' ? tempId : null
    const sentId = typeof clientId === 'string' ? clientId : null
    const list = get().messages[id]
    const mark = get().cleared[id] ?? 0

    if (message.id <= mark) {
      const rest = withoutBubble(list ?? [], bubbleId, sentId ?? message.clientId).filter(
        (other) => other.id !== message.id,
      )
      const bubble = entry && { senderId: message.senderId, createdAt: nowUtcString(entry.at) }
      set({
        messages: list ? core.messagesWith(id, rest) : get().messages,
        ...(bubble && { conversations: core.rowsAfter(id, (row) => rowWithoutBubble(row, bubble, rest)) }),
      })
      return
    }

    set({
      messages: core.messagesWith(
        id,
        confirmSent(
          list ?? [],
          bubbleId,
          core.asSeen(quoteAfterClear(message, mark)),
          sentId,
          get().hasOlder[id],
        ),
      ),
      conversations: withSent(message, sentId ?? message.clientId),
    })
  }

  function withSent(message: Message, clientId = message.clientId) {
    const id = message.conversationId ?? 0
    const isWaiting = (other: Message) => isPendingMessage(other) && other.clientId !== clientId
    const waiting = get().messages[id]?.findLast(isWaiting)
    return core.rowsAfter(id, (row) => rowAfterSent(row, message, waiting))
  }

  const sendMessage: ChatActions['sendMessage'] = (conversationId, message) => {
    const { user, messages, conversations } = get()
    if (!user) return
    const at = env.now()
    const names = { clientId: newClientId(env.random, at), tempId: makeTempId(at), conversationId }
    const entry: OutboxEntry = { ...names, payload: payloadOf(names, message), at }
    setOutbox([...outbox, entry])

    const bubble = bubbleFromEntry(entry, user)
    set({
      messages: core.messagesWith(conversationId, [...(messages[conversationId] ?? []), bubble]),
      conversations: withRow(conversations, conversationId, (row) => ({ ...row, ...previewOf(bubble) })),
    })
    sendFromOutbox(entry)
  }

  const sendText: ChatActions['sendText'] = (conversationId, text, replyTo = null) => {
    const content = text.trim()
    if (!content) return
    sendMessage(conversationId, { content, type: 'text', replyTo })
    env.emit('typing:stop', { conversationId })
  }

  const retryMessage: ChatActions['retryMessage'] = (_conversationId, tempId) => {
    const entry = outbox.find((other) => other.tempId === tempId)
    if (!entry) return
    changeBubble(entry, { sending: true, failed: false, failReason: null })
    sendFromOutbox(entry)
  }

  const discardMessage: ChatActions['discardMessage'] = (conversationId, tempId) => {
    dropEntries((entry) => entry.tempId === tempId)
    const list = get().messages[conversationId]
    const bubble = list?.findLast((message) => message.tempId === tempId)
    if (!list || !bubble) return
    const rest = withoutBubble(list, tempId, null)
    set({ messages: core.messagesWith(conversationId, rest) })

    set({ conversations: core.rowsAfter(conversationId, (row) => rowWithoutBubble(row, bubble, rest)) })
  }

  return {
    actions: { sendText, sendMessage, retryMessage, discardMessage },
    sendFromOutbox,
    settleSent,

    /** On every connect: all that waits goes out again, under the same ids. */
    flushOutbox(): void {
      for (const entry of outbox) {
        changeBubble(entry, { sending: true, failed: false, failReason: null })
        sendFromOutbox(entry)
      }
    },

    /** A history page shows that the service has these, though its answer was lost. */
    forgetArrived(page: Message[]): void {
      if (outbox.length === 0) return
      const waiting = new Set(outbox.map(({ clientId }) => clientId))
      const arrived = page.filter(({ clientId }) => clientId && waiting.has(clientId))
      dropEntries((entry) => arrived.some(({ clientId }) => clientId === entry.clientId))
      for (const message of arrived) set({ conversations: withSent(message) })
    },

    dropConversation: (id: number) => dropEntries((entry) => entry.conversationId === id),

    waitingTempIds: (id: number): Set<string> =>
      new Set(outbox.filter((entry) => entry.conversationId === id).map((entry) => entry.tempId)),

    /** What waits for this conversation and has no place in its list yet, as after a restart. */
    missingBubbles(id: number, list: Message[]): { bubbles: Message[]; entries: OutboxEntry[] } {
      const { user, cleared } = get()
      if (!user) return { bubbles: [], entries: [] }
      const held = new Set(list.map((message) => message.clientId))
      const entries = outbox.filter((entry) => entry.conversationId === id && !held.has(entry.clientId))
      const bubbles = entries.map((entry) => quoteAfterClear(bubbleFromEntry(entry, user), cleared[id]))
      return { bubbles, entries }
    },

    openOutbox(userId: number): void {
      if (owner === userId) return
      owner = userId
      outbox = storedEntries(userId)
    },

    /** The file stays for the next sign-in, unless the account leaves this device. */
    closeOutbox(dropFile: boolean): void {
      if (dropFile && owner !== null) writeOutboxText(owner, null)
      owner = null
      outbox = []
    },
  }
}
