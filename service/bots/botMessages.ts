/*
 * Gives both bots their ways to speak: a stored message for the room, a change to an earlier card,
 * or a note to one person. It also decides whether a press fits the controls that the stored
 * message holds now, which comes before a bot acts on it.
 */
import type { EphemeralNote, MessageMeta } from '@/core/protocol'
import type { Service } from '../base/service'
import type { Account, Community, Room, StoredMessage } from '../base/world'
import { storeMessage } from '../chats/messageStore'
import { announceInRoom } from '../servers/roomMessages'

/** What somebody asks of a bot, and where. */
export interface Turn {
  service: Service
  community: Community
  room: Room
  bot: Account
  me: Account
  lang: 'fa' | 'en'
}

export function answer({ service, community, room, bot }: Turn, content: string, meta: MessageMeta): void {
  const message = storeMessage(service, room, { senderId: bot.user.id, type: 'text', content, meta })
  announceInRoom(service, community, room, message)
}

/** Cards change in place. */
export function change({ service, room }: Turn, message: StoredMessage, meta: MessageMeta): void {
  // The stored message itself is altered, so later presses are checked against the new controls;
  // the text stays as it was.
  message.meta = meta
  const { id: messageId, content } = message
  const payload = { channelId: room.id, messageId, content, meta, bot: true as const }
  service.live.tellRoom(room.id, 'channel:message:edited', payload)
}

/** Whether the message has this control to press, and these values to pick in it. */
export function refusalOfPress({ meta }: StoredMessage, customId: string, values: unknown[]): string | null {
  const buttons = meta?.bot?.components?.flatMap((row) => row.buttons) ?? []
  if (buttons.some(({ id, disabled }) => id === customId && !disabled)) return null
  const parts = meta?.components?.flatMap((row) => row.components) ?? []
  const part = parts.find((one) => one.custom_id === customId && !one.disabled)
  // A control that was never there and one that is disabled get the same answer.
  if (!part) return 'expired'
  // Parts of this type carry no options, so values sent along are ignored.
  if (part.type === 2) return null
  // Without limits of its own a part takes exactly one value.
  const { options, min_values: least = 1, max_values: most = 1 } = part
  const isOffered = values.every((value) => options.some((option) => option.value === value))
  // The set catches repeats: ["a", "a"] has two values but a set of one, so it is refused even
  // where two may be picked.
  const isFitting = values.length >= least && values.length <= most && new Set(values).size === values.length
  return isOffered && isFitting ? null : 'bad_values'
}

/** For the one who asked alone. */
export function whisper({ service, room, me }: Turn, note: Omit<EphemeralNote, 'channelId'>): void {
  // Nothing is stored, so no message id exists to change or press later.
  service.live.tell([me.user.id], 'bot:ephemeral', { channelId: room.id, ...note })
}
