import type { MessageMeta, User } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { isRecord, parseJson } from '@/core/unknownValues'
import { nowUtcString } from '@/i18n/format'
import { localBubble } from '@/messaging/messages/localBubble'
import type {
  ChannelEntry,
  Message,
  OutboxEntry,
  OutboxPayload,
  OutgoingMessage,
  OwnChange,
  ReadMark,
  RowWords,
  SendOutcome,
} from '@/messaging/messages/records'
import { normalizeVoiceMeta } from '@/messaging/messages/voiceWave'

export const SEND_ACK_MS = 15_000
export const OUTBOX_MAX = 200
export const OUTBOX_MAX_AGE_MS = 3 * 24 * 60 * 60 * 1000
/** Words of the service after which sending again is useless. */
export const FINAL_REFUSALS: ReadonlySet<string> = new Set([
  'not_member',
  'invalid',
  'empty',
  'blocked',
  'service_chat',
])

/** What the user did and the service has not confirmed. */
export type Unconfirmed = OutboxEntry | ChannelEntry | OwnChange | ReadMark

export const isOutgoing = (entry: Unconfirmed): entry is OutboxEntry => 'payload' in entry
export const isForChannel = (entry: Unconfirmed): entry is ChannelEntry => 'channelId' in entry
export const isOwnChange = (entry: Unconfirmed): entry is OwnChange => 'messageId' in entry
export const isReadMark = (entry: Unconfirmed): entry is ReadMark => 'readUpTo' in entry

type Names = Pick<OutboxEntry, 'clientId' | 'tempId' | 'conversationId'>

export function payloadOf(names: Names, message: OutgoingMessage): OutboxPayload {
  const type = message.type ?? 'text'
  const fileUrl = message.fileUrl ?? null
  const { replyTo, albumId, voice, gif, gifMeta } = message
  return {
    tempId: names.tempId,
    clientId: names.clientId,
    conversationId: names.conversationId,
    content: message.content,
    type,
    fileUrl,
    fileName: message.fileName ?? null,
    fileSize: message.fileSize ?? null,
    // A quoted bubble has no id that the service knows.
    replyTo: replyTo && replyTo > 0 ? replyTo : null,
    forwardedFromName: message.forwardedFromName ?? null,
    ...(albumId && fileUrl ? { albumId } : null),
    ...(voice && type === 'file' && fileUrl ? { voice } : null),
    ...(gif && type === 'image' ? { gif, ...(gifMeta ? { gifMeta } : null) } : null),
  }
}

export function wirePayload(payload: OutboxPayload): OutboxPayload {
  if (!('gifMeta' in payload)) return payload
  const { gifMeta: _, ...wire } = payload
  return wire
}

/** How the answer to "message:send" is read. `error`: none came in time. */
export function ackOutcome(error: unknown, answer: unknown): SendOutcome {
  if (error) return { kind: 'retry', reason: 'timeout' }
  const reply = isRecord(answer) ? answer : {}
  if (reply.ok === true && isRecord(reply.message) && typeof reply.message.id === 'number') {
    return { kind: 'sent', message: reply.message as unknown as Message }
  }
  const reason = typeof reply.error === 'string' && reply.error ? reply.error : 'server'
  return { kind: FINAL_REFUSALS.has(reason) ? 'refused' : 'retry', reason }
}

function storedEntry(entry: Unconfirmed): Unconfirmed {
  if (isForChannel(entry)) return entry
  const { clientId, conversationId, at } = entry
  if (isReadMark(entry)) return { clientId, conversationId, readUpTo: entry.readUpTo, at }
  if (isOutgoing(entry)) return { clientId, tempId: entry.tempId, conversationId, payload: entry.payload, at }
  const { messageId, content, before, wasEdited } = entry
  return { clientId, conversationId, messageId, content, before, wasEdited, at }
}

const isMessage = ({ tempId, payload }: Record<string, unknown>) =>
  typeof tempId === 'string' && isRecord(payload) && typeof payload.content === 'string'

const isChannelMessage = ({ tempId, channelId, message }: Record<string, unknown>) =>
  typeof tempId === 'string' &&
  typeof channelId === 'number' &&
  isRecord(message) &&
  typeof message.content === 'string'

const isChange = ({ messageId, content, before }: Record<string, unknown>) =>
  typeof messageId === 'number' &&
  (content === null || typeof content === 'string') &&
  Array.isArray(before) &&
  before.every((text) => typeof text === 'string')

const isMark = ({ readUpTo }: Record<string, unknown>) => typeof readUpTo === 'number'

const isEntry = (value: unknown): value is Unconfirmed =>
  isRecord(value) &&
  typeof value.clientId === 'string' &&
  typeof value.at === 'number' &&
  (typeof value.conversationId === 'number'
    ? isMessage(value) || isChange(value) || isMark(value)
    : isChannelMessage(value))

/** Of each kind the newest: a hundred deletions must not push a message out. */
const newestOf = (entries: Unconfirmed[]): Unconfirmed[] =>
  [isOutgoing, isForChannel, isOwnChange, isReadMark].flatMap((isKind) =>
    entries.filter(isKind).slice(-OUTBOX_MAX),
  )

export function pruneOutbox(value: unknown, now = serviceNow()): Unconfirmed[] {
  if (!Array.isArray(value)) return []
  const young = value.filter(isEntry).filter((entry) => now - entry.at < OUTBOX_MAX_AGE_MS)
  return newestOf(young).map(storedEntry)
}

export function parseOutbox(text: string | null | undefined, now = serviceNow()): Unconfirmed[] {
  return pruneOutbox(parseJson(text), now)
}

/** null: nothing waits, so no file is needed. */
export const serializeOutbox = (entries: Unconfirmed[]): string | null =>
  entries.length > 0 ? JSON.stringify(newestOf(entries).map(storedEntry)) : null

export const rowWordsOf = ({ payload, at }: OutboxEntry): RowWords => ({
  lastMessage: payload.content,
  lastMessageType: payload.voice ? 'voice' : payload.type,
  lastMessageTime: nowUtcString(at),
})

function bubbleMeta({ voice, gif, gifMeta }: OutboxPayload): MessageMeta | null {
  const voiceMeta = voice && normalizeVoiceMeta(voice)
  if (voiceMeta) return { voice: voiceMeta }
  if (!gif) return null
  return { gif: { title: '', by: '', w: 0, h: 0, video: false, still: null, ...gif, ...gifMeta } }
}

export function bubbleFromEntry({ payload, ...entry }: OutboxEntry, user: User): Message {
  const { content, type, fileUrl, fileName, fileSize, replyTo, forwardedFromName, albumId } = payload
  return localBubble(user, {
    tempId: entry.tempId,
    clientId: entry.clientId,
    conversationId: entry.conversationId,
    content,
    type,
    fileUrl,
    fileName,
    fileSize,
    replyTo,
    forwardedFromName,
    albumId: albumId ?? null,
    reactions: [],
    meta: bubbleMeta(payload),
    createdAt: nowUtcString(entry.at),
  })
}
