import type { MessageMeta, MessageType, ReplyPreview } from '@/core/protocol'
import type { Message } from './records'
import { readId } from './serverRecords'

const TYPES: ReadonlySet<unknown> = new Set<MessageType>(['text', 'image', 'video', 'file', 'system'])

const text = (value: unknown) => (typeof value === 'string' ? value : '')
const textOrNull = (value: unknown) => text(value) || null
const recordOrNull = <T extends object>(value: unknown): T | null =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as T) : null

/** A message as the service sent it, with every field that screens rely on; null for what is no message. */
export function readMessage(value: unknown): Message | null {
  const raw = recordOrNull<Record<keyof Message, unknown>>(value)
  if (!raw || !readId(raw.id)) return null
  return {
    ...(raw as Partial<Message>),
    id: readId(raw.id),
    senderId: readId(raw.senderId),
    senderUsername: text(raw.senderUsername),
    senderName: text(raw.senderName) || text(raw.senderUsername),
    senderAvatar: textOrNull(raw.senderAvatar),
    type: TYPES.has(raw.type) ? (raw.type as MessageType) : 'text',
    content: text(raw.content),
    fileUrl: textOrNull(raw.fileUrl),
    fileName: textOrNull(raw.fileName),
    fileSize: typeof raw.fileSize === 'number' ? raw.fileSize : null,
    replyTo: readId(raw.replyTo) || null,
    replyPreview: recordOrNull<ReplyPreview>(raw.replyPreview),
    forwardedFromName: textOrNull(raw.forwardedFromName),
    albumId: textOrNull(raw.albumId),
    isDeleted: raw.isDeleted === true,
    isEdited: raw.isEdited === true,
    isSeen: raw.isSeen === true,
    listened: raw.listened === true,
    meta: recordOrNull<MessageMeta>(raw.meta),
    createdAt: text(raw.createdAt),
  }
}
