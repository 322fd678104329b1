import { idOf } from '../base/fields'
import type { Service } from '../base/service'
import type { Incoming } from '../base/sockets'

/** A chat's call, if the device that speaks has its user's seat there. */
export function ownCallSeat({ world }: Service, { me, socket }: Incoming, conversationId: unknown) {
  const call = world.calls.get(idOf(conversationId) ?? 0)
  const seat = call?.seats.get(me.user.id)
  return call && seat?.socketId === socket.id ? { call, seat } : null
}

/** A voice channel, if the device that speaks has its user's seat there. */
export function ownRoomSeat({ world }: Service, { me, socket }: Incoming, channelId: unknown) {
  const room = world.rooms.get(idOf(channelId) ?? 0)
  const seat = room?.voices.get(me.user.id)
  return room && seat?.socketId === socket.id ? { room, seat } : null
}
