import { P } from '@/core/protocol'
import type { Viewer } from '../base/live'
import type { Service } from '../base/service'
import { Answers, type Events, type Incoming } from '../base/sockets'
import { holds, roomRights } from '../servers/serverRights'
import { ownCallSeat, ownRoomSeat } from './ownSeat'

const LONGEST_PICTURE = 500_000

/** Cameras of calls: one JPEG after the other, passed on to those who look. */
export function pictureEvents(service: Service): Events {
  /** The other devices in the caller's own call; null for who is in none, or may show nothing. */
  function viewersOf(incoming: Incoming, isChannel: boolean): string[] | null {
    const { me, body, socket } = incoming
    if (!isChannel) {
      const call = ownCallSeat(service, incoming, body.raw('conversationId'))?.call
      if (!call) return null
      return [...call.seats.values()].map((seat) => seat.socketId).filter((id) => id !== socket.id)
    }
    const room = ownRoomSeat(service, incoming, body.raw('channelId'))?.room
    const community = service.world.communities.get(room?.serverId ?? 0)
    if (!room || !community) return null
    if (!holds(roomRights(service.clock, community, room, me.user.id), P.VIDEO)) return null
    return [...room.voices.values()].flatMap((seat) => seat.socketId ?? []).filter((id) => id !== socket.id)
  }

  const relay = (event: 'call:video-frame' | 'channel:call:video-frame') => (incoming: Incoming) => {
    const { me, body } = incoming
    const frame = body.raw('frame')
    const viewers = viewersOf(incoming, event === 'channel:call:video-frame')
    if (viewers && Buffer.isBuffer(frame) && frame.length <= LONGEST_PICTURE) {
      const payload = { ...body.all(), senderId: me.user.id, screen: body.raw('screen') ? 1 : 0 } as const
      service.live.relayPicture(viewers, event, payload)
    }
    return new Answers(true, Date.now())
  }

  const end = (event: 'call:video-off' | 'channel:call:video-off') => (incoming: Incoming) => {
    const viewers = viewersOf(incoming, event === 'channel:call:video-off')
    service.live.send(viewers ?? [], event, { ...incoming.body.all(), senderId: incoming.me.user.id })
  }

  return {
    'call:video-frame': relay('call:video-frame'),
    'channel:call:video-frame': relay('channel:call:video-frame'),
    'call:video-off': end('call:video-off'),
    'channel:call:video-off': end('channel:call:video-off'),

    'video:caps': ({ body, socket }) => {
      const data = socket.data as { viewer?: Viewer; watched?: Set<number> }
      const isWanted = body.raw('ack') === 1 && body.raw('off') !== 1
      data.watched ??= new Set()
      data.viewer = isWanted ? { unanswered: 0, watched: data.watched } : undefined
    },

    'video:watch': ({ body, socket }) => {
      const data = socket.data as { watched?: Set<number> }
      const listed = body.raw('scr')
      data.watched ??= new Set()
      data.watched.clear()
      if (Array.isArray(listed)) for (const id of listed.slice(0, 64)) data.watched.add(Number(id))
    },
  }
}
