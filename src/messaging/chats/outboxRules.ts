import type { MessageMeta, User } from '@/core/protocol'
import { isRecord, parseJson } from '@/core/unknownValues'
import { localBubble } from '@/messaging/messages/localBubble'
import { nowUtcString } from '@/messaging/messages/messageListRules'
import type {
  Message,
  OutboxEntry,
  OutboxPayload,
  OutgoingMessage,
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

const storedEntry = ({ clientId, tempId, conversationId, payload, at }: OutboxEntry): OutboxEntry => ({
  clientId,
  tempId,
  conversationId,
  payload,
  at,
})

const isEntry = (value: unknown): value is OutboxEntry =>
  isRecord(value) &&
  typeof value.clientId === 'string' &&
  typeof value.tempId === 'string' &&
  typeof value.conversationId === 'number' &&
  isRecord(value.payload) &&
  typeof value.payload.content === 'string' &&
  typeof value.at === 'number'

export function pruneOutbox(value: unknown, now = Date.now()): OutboxEntry[] {
  if (!Array.isArray(value)) return []
  return value
    .filter(isEntry)
    .filter((entry) => now - entry.at < OUTBOX_MAX_AGE_MS)
    .slice(-OUTBOX_MAX)
    .map(storedEntry)
}

export function parseOutbox(text: string | null | undefined, now = Date.now()): OutboxEntry[] {
  return pruneOutbox(parseJson(text), now)
}

/** null: nothing waits, so no file is needed. */
export const serializeOutbox = (entries: OutboxEntry[]): string | null =>
  entries.length > 0 ? JSON.stringify(entries.slice(-OUTBOX_MAX).map(storedEntry)) : null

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
