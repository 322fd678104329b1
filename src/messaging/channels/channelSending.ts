import { mapChanged } from '@/core/keepSame'
import type { SendChannelMessage, User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, isUnanswered, networkError } from '@/core/service/apiError'
import { serverWordsText } from '@/core/service/serverErrorText'
import { type AppSocket, endIfSilent, getSocket, type SocketHandlers } from '@/core/service/socket'
import { serviceNow } from '@/core/serviceTime'
import { sessionGuard } from '@/core/session/sessionGuard'
import { readId } from '@/core/unknownValues'
import { nowUtcString } from '@/i18n/format'
import { isFa } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { outbox } from '@/messaging/chats/outbox'
import { isForChannel } from '@/messaging/chats/outboxRules'
import { gifForwardOf } from '@/messaging/messages/gifRules'
import { localBubble } from '@/messaging/messages/localBubble'
import { makeTempId, newClientId } from '@/messaging/messages/localIds'
import {
  confirmSent,
  indexOfMessage,
  isPendingMessage,
  withoutBubble,
} from '@/messaging/messages/messageListRules'
import { withEntry } from '@/messaging/messages/recordById'
import type { ChannelEntry, Message, OutgoingMessage } from '@/messaging/messages/records'
import { normalizeVoiceMeta, voicePayloadOf } from '@/messaging/messages/voiceWave'
import { toast } from '@/ui/toast/toast'
import type { ChannelHistory } from './channelHistory'
import type { ChannelReading } from './channelReading'
import { readChannelMessage } from './channelRecords'
import type { ChannelsCore } from './channelsCore'
import { CHANNEL_FINAL_REFUSALS, restSendIsFinal, sendRefusalKey } from './channelSendRules'
import type { ChannelActions } from './channelsState'
import { serverOfChannel } from './heldServerRules'

const ACK_MS = 15_000

interface Manner {
  /** Failures show on the bubble alone. */
  quiet: boolean
}

interface Refusal {
  reason?: string | null
  /** Sending again would change nothing. */
  final?: boolean
}

function refusalOf(failure: unknown, hasFile: boolean): Refusal {
  if (!(failure instanceof ApiError) || !failure.status) return {}
  const { status, code, message } = failure
  const words = message === `HTTP ${status}` ? null : message
  return {
    reason: refusalText(code, words, hasFile),
    final: words !== null && restSendIsFinal(status, code),
  }
}

/** The service words its refusals in Persian. */
function refusalText(code: string | null, words: string | null, hasFile: boolean): string | null {
  if (isFa()) return words
  const key = sendRefusalKey(code, hasFile)
  return key ? t(key) : serverWordsText(words, t('channel.sendFailed'))
}

/** A channel message waits in its list and in the outbox until the service has it or refuses it for good. */
export function createSending(core: ChannelsCore, reading: ChannelReading, history: ChannelHistory) {
  /** By `tempId`: sends over the socket that wait for their acknowledgement. */
  const failTimers = new Map<string, ReturnType<typeof setTimeout>>()
  /** By channel in which messages go over REST: those that have had their turn. */
  const overRest = new Map<number, Set<string | undefined>>()
  /** By `tempId`: those at which the service itself has failed. */
  const broken = new Set<string>()

  /** What the service has neither stored nor refused for good, in the order of writing. */
  const unsent = (channelId: number) =>
    (core.get().messages[channelId] ?? []).filter((message) => isPendingMessage(message) && !message.final)

  function stopFailTimer(tempId: string): void {
    clearTimeout(failTimers.get(tempId))
    failTimers.delete(tempId)
  }

  const send: ChannelActions['send'] = (channelId, message) => {
    const { user } = useChat.getState()
    if (!user) return
    const clientId = message.clientId ?? newClientId()
    const entry = { clientId, tempId: makeTempId(), channelId, message, at: serviceNow() }
    outbox.add(entry)
    const bubble = bubbleFromEntry(entry, user)
    core.setMessages(channelId, (list) => [...list, bubble])
    dispatch(channelId, bubble, { quiet: false })
  }

  /** What was written before the app ended stands in its lists again. The next connection sends it. */
  function restoreUnsent(): void {
    const { user } = useChat.getState()
    let { messages } = core.get()
    for (const entry of outbox.forChannels()) {
      const list = messages[entry.channelId] ?? []
      if (!user || list.some(({ clientId }) => clientId === entry.clientId)) continue
      messages = withEntry(messages, entry.channelId, [...list, bubbleFromEntry(entry, user)])
    }
    core.set({ messages })
  }

  /** Whatever ends the waiting of a message shows in its list. Runs at every change: each list is read only once. */
  function dropSettled(): void {
    const { messages } = core.get()
    const channelIds = new Set(outbox.forChannels().map(({ channelId }) => channelId))
    const waiting = new Set([...channelIds].flatMap(unsent).map(({ clientId }) => clientId))
    outbox.drop((entry) => isForChannel(entry) && entry.channelId in messages && !waiting.has(entry.clientId))
  }

  /** Over the socket, or over REST while there is none. */
  function dispatch(channelId: number, bubble: Message, manner: Manner): void {
    const socket = getSocket()
    const tried = overRest.get(channelId)
    if (socket?.connected) sendOverSocket(socket, payloadOf(channelId, bubble), manner)
    else if (tried) tried.delete(bubble.tempId)
    else void sendOverRest(channelId)
  }

  function sendOverSocket(socket: AppSocket, payload: SendChannelMessage, { quiet }: Manner): void {
    const { channelId, tempId, clientId } = payload
    const isCurrent = sessionGuard()
    stopFailTimer(tempId)
    failTimers.set(
      tempId,
      setTimeout(() => {
        // The connection that follows a dead one sends it again.
        if (!endIfSilent(ACK_MS)) markFailed(channelId, tempId, { quiet })
      }, ACK_MS),
    )
    socket.emit('channel:message', payload, (answer) => {
      if (!answer || !isCurrent()) return
      const message = answer.ok ? readChannelMessage(answer.message, channelId) : null
      if (message) return confirmMine(tempId, message, clientId)
      if (answer.ok) return
      const { error: code, message: words } = answer
      const reason = refusalText(code, words, Boolean(payload.fileUrl))
      markFailed(channelId, tempId, { reason, final: CHANNEL_FINAL_REFUSALS.has(code), quiet })
      const serverId = serverOfChannel(core.get().details, channelId)
      if (code === 'not_member' && serverId) void core.get().loadServer(serverId, { quiet: true })
    })
  }

  /**
   * All that is unsent, one after the other until there is a connection: what failed, or was lost with the last one,
   * goes before what was written later.
   */
  async function sendOverRest(channelId: number): Promise<void> {
    const tried = new Set<string | undefined>()
    overRest.set(channelId, tried)
    const next = () => unsent(channelId).find(({ tempId }) => !tried.has(tempId))
    for (let bubble = next(); bubble; bubble = next()) {
      const payload = payloadOf(channelId, bubble)
      const { tempId, clientId, fileUrl } = payload
      tried.add(tempId)
      const answer = await api
        .sendChannelMessage(channelId, payload)
        .catch((failure: unknown) => ({ failure }))
      // The connection has it by now, and tells of it after all that came before.
      if (overRest.get(channelId) !== tried) return
      const message = readChannelMessage(answer, channelId)
      if (message) {
        confirmMine(tempId, message, clientId)
        continue
      }
      const failure = 'failure' in answer ? answer.failure : networkError()
      const refusal = refusalOf(failure, Boolean(fileUrl))
      const isBroken = failure instanceof ApiError && failure.status === 500
      // Without an answer all behind it fail too: they would overtake it. A second fault is its own.
      const isWaitedFor = isUnanswered(failure) && !(isBroken && broken.has(tempId))
      if (isBroken) broken.add(tempId)
      for (const { tempId = '' } of isWaitedFor ? unsent(channelId) : [bubble]) {
        tried.add(tempId)
        markFailed(channelId, tempId, { ...refusal, quiet: false })
      }
    }
    overRest.delete(channelId)
  }

  function markFailed(
    channelId: number,
    tempId: string,
    { reason, final = false, quiet }: Refusal & Manner,
  ): void {
    stopFailTimer(tempId)
    let hasFailed = false
    core.setMessages(channelId, (list) =>
      mapChanged(list, (message) => {
        if (message.tempId !== tempId || !message.sending) return message
        hasFailed = true
        return { ...message, sending: false, failed: true, final }
      }),
    )
    if (hasFailed && !quiet) toast(reason || t('channel.sendFailed'))
  }

  /** The service has the message: it takes the place of its bubble. */
  function confirmMine(tempId: string, message: Message, clientId = message.clientId): void {
    const { channelId } = message
    if (!channelId) return
    stopFailTimer(tempId)
    history.journalOf(channelId)?.arrived.set(message.id, message)
    reading.noteWritten(channelId, message.id)
    core.setMessages(channelId, (list) => {
      // Acknowledgement and event tell the same; the second changes nothing.
      const isKnown = indexOfMessage(list, message.id) >= 0 && withoutBubble(list, tempId, clientId) === list
      const { hasOlder } = core.get()
      return isKnown ? list : confirmSent(list, tempId, message, clientId, hasOlder[channelId])
    })
  }

  function sendAgain(channelId: number, bubble: Message, manner: Manner): void {
    const again: Message = {
      ...bubble,
      clientId: bubble.clientId || newClientId(),
      sending: true,
      failed: false,
      final: false,
    }
    core.setMessages(channelId, (list) =>
      mapChanged(list, (message) => (message === bubble ? again : message)),
    )
    dispatch(channelId, again, manner)
  }

  const retry: ChannelActions['retry'] = (channelId, tempId) => {
    const bubble = core.get().messages[channelId]?.find((message) => message.tempId === tempId)
    if (bubble?.failed && !bubble.final) sendAgain(channelId, bubble, { quiet: false })
  }

  /** On every connect. What REST has not brought yet goes too: its line may be dead, and the service stores it once. */
  function resendPending(): void {
    overRest.clear()
    for (const channelId of Object.keys(core.get().messages).map(Number)) {
      for (const bubble of unsent(channelId)) sendAgain(channelId, bubble, { quiet: true })
    }
  }

  const discard: ChannelActions['discard'] = (channelId, tempId) => {
    stopFailTimer(tempId)
    core.setMessages(channelId, (list) =>
      list.filter((message) => message.tempId !== tempId || !(message.failed || message.sending)),
    )
  }

  const handlers: SocketHandlers = {
    'channel:message:sent'({ tempId, message }) {
      const stored = readChannelMessage(message)
      if (stored) confirmMine(tempId, stored)
    },
  }

  return {
    actions: { send, retry, discard },
    handlers,
    resendPending,
    restoreUnsent,
    dropSettled,
    forget(): void {
      for (const tempId of [...failTimers.keys()]) stopFailTimer(tempId)
      overRest.clear()
      broken.clear()
    },
  }
}

function bubbleFromEntry({ clientId, tempId, channelId, message, at }: ChannelEntry, user: User): Message {
  const { content, type = 'text', fileUrl, fileName, fileSize, replyTo } = message
  return localBubble(user, {
    tempId,
    clientId,
    channelId,
    content,
    type,
    fileUrl: fileUrl ?? null,
    fileName: fileName ?? null,
    fileSize: fileSize ?? null,
    // A quoted bubble has no id that the service knows.
    replyTo: readId(replyTo) || null,
    meta: metaOf(message),
    createdAt: nowUtcString(at),
  })
}

function metaOf({ type, fileUrl, voice, gif, gifMeta }: OutgoingMessage): Message['meta'] {
  const voiceMeta = type === 'file' && fileUrl ? normalizeVoiceMeta(voice) : null
  if (voiceMeta) return { voice: voiceMeta }
  return type === 'image' && gif ? ({ gif: gifMeta ?? gif } as Message['meta']) : null
}

function payloadOf(channelId: number, bubble: Message): SendChannelMessage {
  const { content, type, fileUrl, fileName, fileSize, replyTo, tempId = '', clientId = '' } = bubble
  const voice = type === 'file' && fileUrl ? voicePayloadOf(bubble.meta) : null
  const gif = type === 'image' ? gifForwardOf(bubble).gif : null
  return {
    channelId,
    content,
    type,
    ...(fileUrl && { fileUrl }),
    ...(fileName && { fileName }),
    ...(fileSize != null && { fileSize }),
    replyTo,
    tempId,
    clientId,
    ...(voice && { voice: { duration: 0, ...voice } }),
    ...(gif && { gif }),
  }
}
