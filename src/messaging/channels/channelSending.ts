import { mapChanged } from '@/core/keepSame'
import type { SendChannelMessage } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { serverWordsText } from '@/core/service/serverErrorText'
import { endIfSilent, getSocket, type SocketHandlers } from '@/core/service/socket'
import { serviceNow } from '@/core/serviceTime'
import { sessionGuard } from '@/core/session/sessionGuard'
import { takeTurns } from '@/core/session/takeTurns'
import { readId } from '@/core/unknownValues'
import { nowUtcString } from '@/i18n/format'
import { isFa } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { gifForwardOf } from '@/messaging/messages/gifRules'
import { localBubble } from '@/messaging/messages/localBubble'
import { makeTempId, newClientId } from '@/messaging/messages/localIds'
import { confirmSent, indexOfMessage, withoutBubble } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { normalizeVoiceMeta, voicePayloadOf } from '@/messaging/messages/voiceWave'
import { toast } from '@/ui/toast/toast'
import type { ChannelHistory } from './channelHistory'
import type { ChannelReading } from './channelReading'
import { readChannelMessage } from './channelRecords'
import type { ChannelsCore } from './channelsCore'
import { CHANNEL_FINAL_REFUSALS, restSendIsFinal, sendRefusalKey } from './channelSendRules'
import type { ChannelActions, ChannelSendInput } from './channelsState'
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

/** A channel message waits in its list until the service has it or refuses it for good. */
export function createSending(core: ChannelsCore, reading: ChannelReading, history: ChannelHistory) {
  /** By `tempId`: sends over the socket that wait for their acknowledgement. */
  const failTimers = new Map<string, ReturnType<typeof setTimeout>>()
  /** Side by side they would arrive in any order. */
  const inTurn = takeTurns()

  function stopFailTimer(tempId: string): void {
    clearTimeout(failTimers.get(tempId))
    failTimers.delete(tempId)
  }

  const send: ChannelActions['send'] = (channelId, input) => {
    const { user } = useChat.getState()
    if (!user) return
    const { content, type = 'text', fileUrl, fileName, fileSize, replyTo } = input
    const bubble = localBubble(user, {
      tempId: makeTempId(),
      clientId: input.clientId ?? newClientId(),
      channelId,
      content,
      type,
      fileUrl: fileUrl ?? null,
      fileName: fileName ?? null,
      fileSize: fileSize ?? null,
      // A quoted bubble has no id that the service knows.
      replyTo: readId(replyTo) || null,
      meta: metaOf(input),
      createdAt: nowUtcString(serviceNow()),
    })
    core.setMessages(channelId, (list) => [...list, bubble])
    dispatch(payloadOf(channelId, bubble), { quiet: false })
  }

  /** Over the socket, or over REST while there is none. */
  function dispatch(payload: SendChannelMessage, { quiet }: Manner): void {
    const socket = getSocket()
    const { channelId, tempId, clientId } = payload
    if (!socket?.connected) {
      inTurn(channelId, () => sendOverRest(payload, { quiet })).catch(() => {})
      return
    }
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

  async function sendOverRest(payload: SendChannelMessage, { quiet }: Manner): Promise<void> {
    const { channelId, tempId, clientId } = payload
    try {
      const message = readChannelMessage(await api.sendChannelMessage(channelId, payload), channelId)
      if (message) confirmMine(tempId, message, clientId)
      else markFailed(channelId, tempId, { quiet })
    } catch (failure) {
      markFailed(channelId, tempId, { ...refusalOf(failure, Boolean(payload.fileUrl)), quiet })
    }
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
    dispatch(payloadOf(channelId, again), manner)
  }

  const retry: ChannelActions['retry'] = (channelId, tempId) => {
    const bubble = core.get().messages[channelId]?.find((message) => message.tempId === tempId)
    if (bubble?.failed && !bubble.final) sendAgain(channelId, bubble, { quiet: false })
  }

  /** What failed, or was lost with the connection. What went over REST is still on its way. */
  function resendPending(): void {
    for (const [channelId, list] of Object.entries(core.get().messages)) {
      const isLost = ({ tempId, failed, sending, final }: Message) =>
        tempId && !final && (failed || (sending && failTimers.has(tempId)))
      for (const bubble of list.filter(isLost)) sendAgain(Number(channelId), bubble, { quiet: true })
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
    forget(): void {
      for (const tempId of [...failTimers.keys()]) stopFailTimer(tempId)
    },
  }
}

function metaOf({ type, fileUrl, voice, gif, gifMeta }: ChannelSendInput): Message['meta'] {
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
