import { nameOf } from '../accounts/accounts'
import { idOf } from '../base/fields'
import { roomPlace } from '../base/live'
import { badRequest } from '../base/refusal'
import type { Service } from '../base/service'
import type { Events, Incoming } from '../base/sockets'
import { markRead, messageIn } from '../chats/messageStore'
import { roomOf } from './communities'
import { sendToRoom } from './roomMessages'

/** What devices do in the channels of servers. */
export function roomEvents(service: Service): Events {
  /** The channel of an event that carries its bare id. */
  const roomNamed = ({ me, payload }: Incoming) =>
    roomOf(service, idOf(payload) ?? badRequest(), me.user.id).room

  return {
    'channel:join': (incoming) => {
      void incoming.socket.join(roomPlace(roomNamed(incoming).id))
    },

    'channel:leave': ({ payload, socket }) => {
      void socket.leave(roomPlace(idOf(payload) ?? badRequest()))
    },

    'channel:typing:start': (incoming) => {
      const { id: userId, username } = incoming.me.user
      const { id: channelId } = roomNamed(incoming)
      const payload = { channelId, userId, username, displayName: nameOf(incoming.me) }
      service.live.tellRoom(channelId, 'channel:typing:start', payload, incoming.socket.id)
    },

    'channel:typing:stop': (incoming) => {
      const { id: channelId } = roomNamed(incoming)
      const payload = { channelId, userId: incoming.me.user.id }
      service.live.tellRoom(channelId, 'channel:typing:stop', payload, incoming.socket.id)
    },

    'channel:message': ({ me, body, socket }) => {
      const message = sendToRoom(service, me, body, socket.id)
      const tempId = body.optionalText('tempId', 100) ?? ''
      service.live.send([socket.id], 'channel:message:sent', { tempId, message })
      return { ok: true, message }
    },

    'channel:read': ({ me, body }) => {
      const { room } = roomOf(service, body.id('channelId'), me.user.id)
      const messageId = body.id('messageId')
      if (!messageIn(room, messageId)) return
      markRead(service.world, room, me.user.id, messageId)
      const payload = { serverId: room.serverId, channelId: room.id, messageId }
      service.live.tell([me.user.id], 'channel:read', payload)
    },
  }
}
