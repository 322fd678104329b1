import { parseUtc } from '@/i18n/format'
import { t } from '@/i18n/text'
import { makeTempId, newClientId } from '@/messaging/messages/localIds'
import { confirmSent, indexOfMessage, withoutBubble } from '@/messaging/messages/messageListRules'
import { quoteAfterClear } from '@/messaging/messages/quoteRules'
import type { Message, OutboxEntry } from '@/messaging/messages/records'
import { toast } from '@/ui/toast/toast'
import type { ChatCore } from './chatCore'
import { readMessage } from './chatRecords'
import { rowAfterMessage } from './chatRowRules'
import type { ChatActions } from './chatState'
import { ackOutcome, bubbleFromEntry, isOutgoing, payloadOf, SEND_ACK_MS, wirePayload } from './outboxRules'

export type ChatSending = ReturnType<typeof createSending>

const SENT = { isMine: true, isRead: false, mentionsMe: false }

/** The outbox keeps every message until the service has it or refuses it for good. */
export function createSending(core: ChatCore) {
  const { env, get, set, outbox } = core

  /** The rows once something was added to the outbox or has left it. */
  const rowsNow = (id: number) => core.changedRow(id, core.withUnsent)

  const rowsAfterSent = (id: number, message: Message) =>
    core.rowsAfter(id, (row) => rowAfterMessage(core.withUnsent(row), message, SENT))

  function changeBubble(entry: OutboxEntry, change: Partial<Message>): void {
    const list = get().messages[entry.conversationId]
    const index = list?.findLastIndex((message) => message.tempId === entry.tempId) ?? -1
    const bubble = list?.[index]
    if (!list || !bubble) return
    set({ messages: core.messagesWith(entry.conversationId, list.with(index, { ...bubble, ...change })) })
  }

  function sendFromOutbox(entry: OutboxEntry): void {
    const socket = env.getSocket()
    if (!socket?.connected || entry.inFlight || !outbox.has(entry)) return
    entry.inFlight = true
    const payload = wirePayload(entry.payload)
    socket.timeout(SEND_ACK_MS).emit('message:send', payload, (error: unknown, answer: unknown) => {
      entry.inFlight = false
      // Settled meanwhile, or its session is over.
      if (!outbox.has(entry)) return
      if (error) env.endIfSilent(SEND_ACK_MS)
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
    outbox.drop((other) => other === entry)
    changeBubble(entry, { ...failure, final: true })
    set({ conversations: rowsNow(entry.conversationId) })
    if (outcome.reason === 'blocked') toast(t('chat.blockedSend'), '⛔')
  }

  /** The service has the message, whether its answer, an event or both say so. */
  function settleSent(tempId: unknown, clientId: unknown, sent: unknown): void {
    const entry = outbox
      .messages()
      .find((other) => (!!clientId && other.clientId === clientId) || (!!tempId && other.tempId === tempId))
    const message = readMessage(sent, entry?.conversationId)
    const id = message?.conversationId
    if (!message || !id) return
    outbox.drop((other) => other === entry)

    const { messages, cleared, hasOlder } = get()
    const bubbleId = typeof tempId === 'string' ? tempId : null
    const sentId = typeof clientId === 'string' ? clientId : null
    const list = messages[id] ?? []
    const mark = cleared[id] ?? 0

    if (message.id <= mark) {
      const rest = withoutBubble(list, bubbleId, sentId ?? message.clientId).filter(
        (other) => other.id !== message.id,
      )
      set({ messages: core.messagesWith(id, rest), conversations: rowsNow(id) })
      return
    }

    // News that comes late must not undo what has become of the message since.
    const known = list[indexOfMessage(list, message.id)]
    const shown = known ?? core.asSeen(quoteAfterClear(message, mark))
    set({
      messages: core.messagesWith(id, confirmSent(list, bubbleId, shown, sentId, hasOlder[id])),
      conversations: shown.isDeleted ? rowsNow(id) : rowsAfterSent(id, shown),
    })
  }

  /** A slow clock must not put what is written now behind what was said before. */
  function timeOfWriting(): number {
    const times = get().conversations.map(({ lastMessageTime }) => lastMessageTime ?? '')
    const latest = times.reduce((a, b) => (a > b ? a : b), '')
    // Times count whole seconds.
    return Math.max(env.now(), (parseUtc(latest)?.getTime() ?? 0) + 1000)
  }

  const sendMessage: ChatActions['sendMessage'] = (conversationId, message) => {
    const { user, messages } = get()
    if (!user) return
    const at = timeOfWriting()
    const clientId = message.clientId ?? newClientId(env.random, at)
    const names = { clientId, tempId: makeTempId(at), conversationId }
    const entry: OutboxEntry = { ...names, payload: payloadOf(names, message), at }
    outbox.add(entry)
    const list = [...(messages[conversationId] ?? []), bubbleFromEntry(entry, user)]
    set({ messages: core.messagesWith(conversationId, list), conversations: rowsNow(conversationId) })
    sendFromOutbox(entry)
  }

  const sendText: ChatActions['sendText'] = (conversationId, text, replyTo = null) => {
    const content = text.trim()
    if (!content) return
    sendMessage(conversationId, { content, type: 'text', replyTo })
    env.emit('typing:stop', { conversationId })
  }

  const retryMessage: ChatActions['retryMessage'] = (_conversationId, tempId) => {
    const entry = outbox.messages().find((other) => other.tempId === tempId)
    if (!entry) return
    changeBubble(entry, { sending: true, failed: false, failReason: null })
    sendFromOutbox(entry)
  }

  const discardMessage: ChatActions['discardMessage'] = (conversationId, tempId) => {
    outbox.drop((entry) => isOutgoing(entry) && entry.tempId === tempId)
    const list = get().messages[conversationId] ?? []
    set({
      messages: core.messagesWith(conversationId, withoutBubble(list, tempId, null)),
      conversations: rowsNow(conversationId),
    })
  }

  return {
    actions: { sendText, sendMessage, retryMessage, discardMessage },
    sendFromOutbox,
    settleSent,

    /** On every connect: all that waits goes out again, under the same ids. */
    flushOutbox(): void {
      for (const entry of outbox.messages()) {
        changeBubble(entry, { sending: true, failed: false, failReason: null })
        sendFromOutbox(entry)
      }
    },

    /** A history page shows that the service has these, though its answer was lost. */
    forgetArrived(page: Message[]): void {
      const waiting = new Set(outbox.messages().map(({ clientId }) => clientId))
      const arrived = page.filter(({ clientId }) => clientId && waiting.has(clientId))
      if (arrived.length === 0) return
      outbox.drop((entry) => arrived.some(({ clientId }) => clientId === entry.clientId))
      for (const message of arrived) {
        set({ conversations: rowsAfterSent(message.conversationId ?? 0, message) })
      }
    },

    /** What waits for this conversation and has no place in its list yet, as after a restart. */
    missingBubbles(id: number, list: Message[]): { bubbles: Message[]; entries: OutboxEntry[] } {
      const { user, cleared } = get()
      if (!user) return { bubbles: [], entries: [] }
      const held = new Set(list.map((message) => message.clientId))
      const entries = outbox
        .messages()
        .filter((entry) => entry.conversationId === id && !held.has(entry.clientId))
      const bubbles = entries.map((entry) => quoteAfterClear(bubbleFromEntry(entry, user), cleared[id]))
      return { bubbles, entries }
    },
  }
}
