import { P, type Message } from '@/core/protocol'
import type { Fields } from '../base/fields'
import { refuse } from '../base/refusal'
import type { Service } from '../base/service'
import type { Account, Community, Room, StoredMessage } from '../base/world'
import { readDraft, type MentionScope } from '../chats/drafts'
import { messageIn, sentBefore, storeMessage } from '../chats/messageStore'
import { messageView } from '../chats/messageViews'
import { isMentioned, roomOf } from './communities'
import { holds, viewersOf } from './serverRights'

/** Stores and announces a channel message, once for each client id. */
export function sendToRoom(service: Service, sender: Account, body: Fields, socketId?: string): Message {
  const userId = sender.user.id
  const { community, room, rights } = roomOf(service, body.id('channelId'), userId)
  const earlier = sentBefore(service.world, userId, body.raw('clientId'))
  if (earlier?.channelId === room.id) return messageView(service, room, earlier, userId)
  const needed = room.type === 'announce' ? P.SEND_MESSAGES | P.MANAGE_MESSAGES : P.SEND_MESSAGES
  if (!holds(rights, needed)) refuse(403, 'channel.noSendPerm', { code: 'forbidden' })
  const draft = readDraft(sender, body, room, scopeOf(service, community, room, rights))
  if (draft.fileUrl && !holds(rights, P.ATTACH_FILES))
    refuse(403, 'channel.errNoFilePerm', { code: 'forbidden' })
  const message = storeMessage(service, room, { ...draft, albumId: null })
  announceInRoom(service, community, room, message, socketId)
  return messageView(service, room, message, userId)
}

/** To those who opened the channel the message, to all who see it that something happened. */
export function announceInRoom(
  service: Service,
  community: Community,
  room: Room,
  message: StoredMessage,
  except?: string,
): void {
  const { id: messageId, senderId } = message
  const viewers = viewersOf(service.clock, community, room)
  const news = { serverId: community.id, channelId: room.id, senderId, messageId }
  service.live.tellRoom(room.id, 'channel:message:new', messageView(service, room, message, null), except)
  // A welcome makes no sound.
  const activity = message.type === 'system' ? { ...news, light: true } : news
  service.live.tell(viewers, 'channel:activity', activity)
  const mentioned = viewers.filter((id) => id !== senderId && isMentioned(community, message, id))
  service.live.tell(mentioned, 'mention:new', news)
}

/** A message of a channel that the user may see. */
export function roomMessageOf(service: Service, me: Account, roomId: number, messageId: number) {
  const place = roomOf(service, roomId, me.user.id)
  const message = messageIn(place.room, messageId)
  if (!message || message.isDeleted) refuse(404, 'error.notFound')
  return { ...place, message }
}

function scopeOf(service: Service, community: Community, room: Room, rights: number): MentionScope {
  const mayCallAll = holds(rights, P.MENTION_EVERYONE)
  return {
    people: viewersOf(service.clock, community, room).flatMap((id) => service.world.accounts.get(id) ?? []),
    roles: community.roles.filter((role) => !role.isDefault && (role.mentionable || mayCallAll)),
    everyone: mayCallAll,
  }
}
