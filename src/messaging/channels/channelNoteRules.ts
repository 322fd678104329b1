import type { EphemeralNote as SentNote, MessageMeta } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import type { Message } from '@/messaging/messages/records'

interface ChannelEdit {
  content?: string | null
  meta?: MessageMeta | null
  /** A bot keeps its card up to date: nobody edited anything. */
  bot?: boolean
}

export function applyChannelEdit(message: Message, edit: ChannelEdit): Message {
  const content = edit.content ?? ''
  if (edit.bot) return { ...message, content, meta: edit.meta ?? null }
  const meta = edit.meta === undefined ? message.meta : edit.meta
  return { ...message, content, meta, isEdited: true }
}

/** What a bot shows to this user alone; it is never stored as a message. */
export type EphemeralNote = SentNote & { id: string }

export const EPHEMERAL_KEEP = 8

let madeIds = 0

export function readNote(value: unknown): EphemeralNote | null {
  if (!value || typeof value !== 'object') return null
  const note = value as SentNote
  const channelId = readId(note.channelId)
  if (!channelId) return null
  const isNamed = typeof note.id === 'string' && note.id !== ''
  return { ...note, channelId, id: isNamed ? String(note.id) : `n${Date.now().toString(36)}-${++madeIds}` }
}

/** The same `id` replaces a note where it stands. */
export function addNote(notes: EphemeralNote[], note: EphemeralNote): EphemeralNote[] {
  if (notes.some((other) => other.id === note.id)) {
    return notes.map((other) => (other.id === note.id ? note : other))
  }
  return [...notes, note].slice(-EPHEMERAL_KEEP)
}

export function dropNote(notes: EphemeralNote[], id: string): EphemeralNote[] {
  return notes.filter((note) => note.id !== id)
}
