import type { VoiceTokenAnswer } from '@/core/protocol'
import type { Service } from '../base/service'
import type { Incoming } from '../base/sockets'
import { ownCallSeat, ownRoomSeat } from '../calls/ownSeat'
import { LIVEKIT_PATH } from './liveKit'

const NODE = 'node-1'

/** Where a device's call is held now, and the right to enter there. */
export function tokenFor(service: Service, incoming: Incoming): VoiceTokenAnswer {
  const { options, liveKit } = service
  const { me, body } = incoming
  const id = body.raw('id')
  const scope = body.raw('scope') === 'channel' ? 'channel' : 'conv'
  const held = scope === 'channel' ? ownRoomSeat(service, incoming, id) : ownCallSeat(service, incoming, id)
  if (!held) return { error: 'not-in-call' }
  const { on, g } = options.callNode
  if (on === 'relay') return { kind: 'relay' }
  const identity = `${me.user.id}.${held.seat.seat}`
  const token = liveKit.ticketFor({ room: `${scope}:${id}`, identity })
  return { kind: 'lk', token, path: LIVEKIT_PATH, node: NODE, g }
}

/** Who cannot reach the LiveKit server would talk to nobody there: the calls go on by the relay. */
export function leaveUnreachable(service: Service, { body }: Incoming): void {
  const { on, g } = service.options.callNode
  if (on === 'lk' && body.raw('g') === g) holdCallsOn(service, 'relay')
}

/** Who enters a call without LiveKit would be heard by nobody there. */
export function heedIncapable(service: Service, { body }: Incoming): void {
  if (body.raw('lk') === 0 && service.options.callNode.on === 'lk') holdCallsOn(service, 'relay')
}

/** Moves all calls, those that run too. */
export function holdCallsOn(service: Service, on: 'relay' | 'lk'): void {
  const { world, live, options } = service
  const g = options.callNode.g + 1
  options.callNode = { on, g }
  for (const [id, { seats }] of world.calls)
    for (const { socketId } of seats.values())
      live.send([socketId], 'voice:node', { scope: 'conv', id, g, kind: on })
  for (const [id, { voices }] of world.rooms)
    for (const { socketId } of voices.values())
      if (socketId) live.send([socketId], 'voice:node', { scope: 'channel', id, g, kind: on })
}
