import type { Service } from '../base/service'
import type { Events, Incoming } from '../base/sockets'
import { ownCallSeat, ownRoomSeat } from './ownSeat'

const LONGEST_FRAME = 8000

/** Passes the sound of a call on, unchanged but for its sender's name. */
export function frameEvents(service: Service): Events {
  function relay(event: 'call:audio' | 'channel:call:audio', to: string[], incoming: Incoming): void {
    const { me, body, more } = incoming
    const isSound =
      more.length > 0 && more.every((part) => Buffer.isBuffer(part) && part.length <= LONGEST_FRAME)
    if (isSound) service.live.relay(to, event, [{ ...body.all(), senderId: me.user.id }, ...more])
  }

  return {
    'call:audio': (incoming) => {
      const { me, body } = incoming
      const call = ownCallSeat(service, incoming, body.raw('conversationId'))?.call
      if (!call) return
      const others = [...call.seats].filter(([userId, seat]) => userId !== me.user.id && seat.hears)
      relay(
        'call:audio',
        others.map(([, seat]) => seat.socketId),
        incoming,
      )
    },

    'channel:call:audio': (incoming) => {
      const { me, body } = incoming
      const room = ownRoomSeat(service, incoming, body.raw('channelId'))?.room
      const members = service.world.communities.get(room?.serverId ?? 0)?.members
      // A moderator's mute holds whatever the app sends.
      if (!room || members?.get(me.user.id)?.voiceMuted) return
      const others = [...room.voices].filter(
        ([userId]) => userId !== me.user.id && !members?.get(userId)?.voiceDeafened,
      )
      relay(
        'channel:call:audio',
        others.flatMap(([, seat]) => seat.socketId ?? []),
        incoming,
      )
    },
  }
}
