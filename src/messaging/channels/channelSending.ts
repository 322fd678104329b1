import { api } from '@/core/api'
import { ApiError } from '@/core/apiError'
import type { SendChannelMessage } from '@/core/protocol'
import { serverWordsText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { getSocket } from '@/core/socket'
import { readId } from '@/core/unknownValues'
import { isFa } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { gifForwardOf } from '@/messaging/messages/gifRules'
import { localBubble } from '@/messaging/messages/localBubble'
import {
  confirmSent,
  indexOfMessage,
  makeTempId,
  mapChanged,
  newClientId,
  nowUtcString,
  withoutBubble,
} from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { normalizeVoiceMeta, voicePayloadOf } from '@/messaging/messages/voiceWave'
import { toast } from '@/ui/toast'
import { journalOf } from './channelHistory'
import { noteRead } from './channelReading'
import { readChannelMessage } from './channelRecords'
import { CHANNEL_FINAL_REFUSALS, restSendIsFinal, sendRefusalKey, serverOfChannel } from './channelRules'
import { channelsData, setMessages } from './channelsData'
import { loadServer } from './channelServers'
import type { ChannelSendInput } from './channelsState'

const ACK_MS = 15_000

/** By `tempId`: sends over the socket that wait for their acknowledgement. */
const failTimers = new Map<string, ReturnType<typeof setTimeout>>()

function stopFailTimer(tempId: string): void {
  clearTimeout(failTimers.get(tempId))
  failTimers.delete(tempId)
}

export function resetSending(): void {
  for (const tempId of [...failTimers.keys()]) stopFailTimer(tempId)
}

function metaOf({ type, fileUrl, voice, gif, gifMeta }: ChannelSendInput): Message['meta'] {
  const voiceMeta = type === 'file' && fileUrl ? normalizeVoiceMeta(voice) : null
  if (voiceMeta) return { voice: voiceMeta }
  return type === 'image' && gif ? ({ gif: gifMeta ?? gif } as Message['meta']) : null
}

export function send(channelId: number, input: ChannelSendInput): void {
  const { user } = useChat.getState()
  if (!user) return
  const { content, type = 'text', fileUrl, fileName, fileSize, replyTo } = input
  const bubble = localBubble(user, {
    tempId: makeTempId(),
    clientId: newClientId(),
    channelId,
    content,
    type,
    fileUrl: fileUrl ?? null,
    fileName: fileName ?? null,
    fileSize: fileSize ?? null,
    // A quoted bubble has no id that the service knows.
    replyTo: readId(replyTo) || null,
    meta: metaOf(input),
    createdAt: nowUtcString(),
  })
  setMessages(channelId, (list) => [...list, bubble])
  dispatch(payloadOf(channelId, bubble), { quiet: false })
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

interface Manner {
  /** Failures show on the bubble alone. */
  quiet: boolean
}

/** Over the socket, or over REST while there is none. */
function dispatch(payload: SendChannelMessage, { quiet }: Manner): void {
  const socket = getSocket()
  if (!socket?.connected) return void sendOverRest(payload, { quiet })
  const { channelId, tempId, clientId } = payload
  const isCurrent = sessionGuard()
  stopFailTimer(tempId)
  failTimers.set(
    tempId,
    setTimeout(() => markFailed(channelId, tempId, { quiet }), ACK_MS),
  )
  socket.emit('channel:message', payload, (answer) => {
    if (!answer || !isCurrent()) return
    const message = answer.ok ? readChannelMessage(answer.message, channelId) : null
    if (message) return confirmMine(tempId, message, clientId)
    if (answer.ok) return
    const { error: code, message: words } = answer
    const reason = refusalText(code, words, Boolean(payload.fileUrl))
    markFailed(channelId, tempId, { reason, final: CHANNEL_FINAL_REFUSALS.has(code), quiet })
    const serverId = serverOfChannel(channelsData.getState().details, channelId)
    if (code === 'not_member' && serverId) void loadServer(serverId, { quiet: true })
  })
}

async function sendOverRest(payload: SendChannelMessage, { quiet }: Manner): Promise<void> {
  const { channelId, tempId, clientId } = payload
  const isCurrent = sessionGuard()
  try {
    const message = readChannelMessage(await api.sendChannelMessage(channelId, payload), channelId)
    if (!isCurrent()) return
    if (message) confirmMine(tempId, message, clientId)
    else markFailed(channelId, tempId, { quiet })
  } catch (failure) {
    if (isCurrent()) markFailed(channelId, tempId, { ...refusalOf(failure, Boolean(payload.fileUrl)), quiet })
  }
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

function markFailed(
  channelId: number,
  tempId: string,
  { reason, final = false, quiet }: Refusal & Manner,
): void {
  stopFailTimer(tempId)
  let hasFailed = false
  setMessages(channelId, (list) =>
    mapChanged(list, (message) => {
      if (message.tempId !== tempId || !message.sending) return message
      hasFailed = true
      return { ...message, sending: false, failed: true, final }
    }),
  )
  if (hasFailed && !quiet) toast(reason || t('channel.sendFailed'))
}

/** The service has the message: it takes the place of its bubble. */
export function confirmMine(tempId: string, message: Message, clientId = message.clientId): void {
  const { channelId } = message
  if (!channelId) return
  stopFailTimer(tempId)
  journalOf(channelId)?.arrived.set(message.id, message)
  noteRead(channelId, message.id)
  setMessages(channelId, (list) => {
    // Acknowledgement and event tell the same; the second changes nothing.
    const isKnown = indexOfMessage(list, message.id) >= 0 && withoutBubble(list, tempId, clientId) === list
    const { hasOlder } = channelsData.getState()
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
  setMessages(channelId, (list) => mapChanged(list, (message) => (message === bubble ? again : message)))
  dispatch(payloadOf(channelId, again), manner)
}

export function retry(channelId: number, tempId: string): void {
  const bubble = channelsData.getState().messages[channelId]?.find((message) => message.tempId === tempId)
  if (bubble?.failed && !bubble.final) sendAgain(channelId, bubble, { quiet: false })
}

/** What failed, or was lost with the connection. What went over REST is still on its way. */
export function resendPending(): void {
  for (const [channelId, list] of Object.entries(channelsData.getState().messages)) {
    const isLost = ({ tempId, failed, sending, final }: Message) =>
      tempId && !final && (failed || (sending && failTimers.has(tempId)))
    for (const bubble of list.filter(isLost)) sendAgain(Number(channelId), bubble, { quiet: true })
  }
}

export function discard(channelId: number, tempId: string): void {
  stopFailTimer(tempId)
  setMessages(channelId, (list) =>
    list.filter((message) => message.tempId !== tempId || !(message.failed || message.sending)),
  )
}
