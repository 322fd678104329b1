/*
 * Handles the socket events by which members join, leave, are moved between and are disconnected
 * from voice channels. Joining and leaving end in enterVoice and leaveVoice, which keep the seats
 * and spread the news. Moving and disconnecting first pass heldSeat, which finds the other
 * member's seat and checks the caller's right. A refused join is sent back as an event, while a
 * refused move or disconnect is thrown.
 */
import { P } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import { Refusal } from '../base/refusal'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import type { Events, Incoming } from '../base/sockets'
import { heedIncapable } from '../livekit/callNodes'
import { communityOf, roomOf } from './communities'
import { holds, roomRights } from './serverRights'
import { enterVoice, leaveVoice, voiceStateOf } from './voiceRooms'

const LONGEST_SEAT = 64

type MoveRefusal =
  'old_app' | 'target_no_access' | 'not_in_channel' | 'not_found' | 'no_permission' | 'full' | 'bot'

/**
 * The sentence is the same for all reasons; the code is what tells them apart.
 */
const refuseMove = (code: MoveRefusal): never => {
  throw new Refusal(400, { error: sentence('srv.manage.moveErr'), code })
}

/** Voice channels: who comes, goes and is moved. */
export function voiceEvents(service: Service): Events {
  // A userLimit of 0 means no limit. Someone already seated is let through: with a limit of 2 and
  // two seats taken, a third user is refused, but either of the two may join again.
  const isFull = (room: { userLimit: number; voices: Map<number, unknown> }, userId: number) =>
    room.userLimit > 0 && !room.voices.has(userId) && room.voices.size >= room.userLimit

  /** The seat of another member that the caller may move. */
  const heldSeat = ({ me, body }: Incoming, channelField: string) => {
    const { community, room } = roomOf(service, body.id(channelField), me.user.id)
    const userId = body.id('userId')
    const seat = room.voices.get(userId) ?? refuseMove('not_in_channel')
    // The right is looked up in the channel where the member sits now, for moving and
    // disconnecting alike.
    if (!holds(roomRights(service.clock, community, room, me.user.id), P.MOVE_MEMBERS)) {
      refuseMove('no_permission')
    }
    if (service.world.accounts.get(userId)?.kind === 'bot') refuseMove('bot')
    return { community, room, userId, seat }
  }

  return {
    'channel:call:join': (incoming) => {
      const { me, body, socket } = incoming
      const userId = me.user.id
      const { room, rights } = roomOf(service, body.id('channelId'), userId)
      if (room.type !== 'voice') return
      // The missing right outranks the full room, so a user who may not connect is told no_connect
      // in either case.
      const reason = holds(rights, P.CONNECT) ? (isFull(room, userId) ? 'full' : null) : 'no_connect'
      if (reason) {
        // Goes to the asking socket alone, so the user's other devices hear nothing of the failed
        // attempt.
        service.live.send([socket.id], 'channel:call:refused', { channelId: room.id, reason })
        return
      }
      heedIncapable(service, incoming)
      // These flags count for a new seat. If the user already holds this seat text in the room,
      // enterVoice keeps the held seat and its flags and takes over just the socket.
      enterVoice(service, room, userId, {
        socketId: socket.id,
        seat: body.optionalText('seat', LONGEST_SEAT) ?? '',
        isMovable: body.raw('mv') === 1,
        muted: false,
        deafened: false,
      })
    },

    'channel:call:leave': ({ me, body }) => {
      // Leaving asks for no rights, so it works for a user who has lost access. An unknown
      // channel, or one where the user has no seat, changes nothing.
      const room = service.world.rooms.get(body.id('channelId'))
      if (room) leaveVoice(service, room, me.user.id)
    },

    'channel:call:move': (incoming) => {
      const { community, room, userId, seat } = heldSeat(incoming, 'fromChannelId')
      const target = community.rooms.find(({ id }) => id === incoming.body.id('toChannelId'))
      // The return is needed for the types: TypeScript does not narrow after a bare call of
      // refuseMove, as that constant has no type annotation of its own.
      if (target?.type !== 'voice') return refuseMove('not_found')
      // This asks for the rights of the member being moved, not those of the caller.
      if (!holds(roomRights(service.clock, community, target, userId), P.CONNECT)) {
        refuseMove('target_no_access')
      }
      if (isFull(target, userId)) refuseMove('full')
      // A seat without a socket has no app to send the request to, so the seat itself is carried
      // over here.
      if (seat.socketId === null) {
        enterVoice(service, target, userId, seat)
        return { ok: true }
      }
      if (!seat.isMovable) refuseMove('old_app')
      // The member's own app joins there, and leaves this channel by that.
      service.live.send([seat.socketId], 'channel:call:moved', {
        fromChannelId: room.id,
        toChannelId: target.id,
        toName: target.name,
        by: { name: nameOf(incoming.me) },
        serverId: community.id,
      })
      return { ok: true }
    },

    'channel:call:disconnect': (incoming) => {
      const { room, userId } = heldSeat(incoming, 'channelId')
      leaveVoice(service, room, userId)
      return { ok: true }
    },

    'channel:voice:queryServer': ({ me, body, socket }) => {
      const { community } = communityOf(service, body.id('serverId'), me.user.id)
      // Channels the caller may not see are dropped before their states are built.
      const states = community.rooms
        .filter(
          (room) => room.type === 'voice' && roomRights(service.clock, community, room, me.user.id) !== 0,
        )
        .map((room) => voiceStateOf(service, community, room))
      service.live.send([socket.id], 'channel:voice:serverState', { serverId: community.id, states })
    },
  }
}
