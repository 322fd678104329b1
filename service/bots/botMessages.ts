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
  message.meta = meta
  const { id: messageId, content } = message
  const payload = { channelId: room.id, messageId, content, meta, bot: true as const }
  service.live.tellRoom(room.id, 'channel:message:edited', payload)
}

/** For the one who asked alone. */
export function whisper({ service, room, me }: Turn, note: Omit<EphemeralNote, 'channelId'>): void {
  service.live.tell([me.user.id], 'bot:ephemeral', { channelId: room.id, ...note })
}
