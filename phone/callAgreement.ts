import type * as Calls from '@/calls/callStore'
import type { World } from '../service/base/world'
import type { Phone } from './phone'
import { callsOf } from './steps'

export interface Person {
  name: string
  id: number
  phone: Phone
}

/** Where the service has somebody sit. */
function seatsOf({ calls, rooms }: World, userId: number): string[] {
  const inChats = [...calls].map(([id, { seats }]) => [`conv ${id}`, seats.get(userId)] as const)
  const inRooms = [...rooms].map(([id, { voices }]) => [`channel ${id}`, voices.get(userId)] as const)
  return [...inChats, ...inRooms].flatMap(([place, seat]) =>
    seat ? `${place} ${seat.seat}${seat.muted ? ' muted' : ''}` : [],
  )
}

/** Where somebody's phone and the service don't agree about calls. */
export function disagreements(world: World, { id, phone }: Person): string[] {
  const { call, incoming, phase, muted, participants } = callsOf(phone)
  const wrong: string[] = []

  const seat = phone.module<typeof Calls>('src/calls/callStore.ts').currentSeat()
  const here = call ? `${call.scope} ${call.id} ${seat}${muted ? ' muted' : ''}` : ''
  const there = seatsOf(world, id).join(' and ')
  if (here !== there) wrong.push(`is in "${here}", by the service in "${there}"`)

  const rung = [...world.calls.values()]
    .filter(({ invites }) => invites.get(id) === 'ringing')
    .map(({ chatId }) => chatId)
  if (incoming && !rung.includes(incoming.conversationId))
    wrong.push(`hears ${incoming.conversationId} ring, which rings no more`)
  // A second ring is refused, that of a group passed over.
  const isKnown = (chatId: number) =>
    incoming !== null || call?.id === chatId || world.chats.get(chatId)?.kind === 'group'
  if (!rung.every(isKnown)) wrong.push(`is rung in ${rung.join(', ')} and hears nothing`)

  const seats = call?.scope === 'conv' ? world.calls.get(call.id)?.seats.size : undefined
  if (!call || !seats) return wrong
  if (seats !== participants.length) wrong.push(`sees ${participants.length} of ${seats}`)
  if (!call.isGroup && (phase === 'active') !== seats > 1) wrong.push(`is ${phase} in a call of ${seats}`)
  return wrong
}
