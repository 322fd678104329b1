/*
 * Keeps the seats in voice channels and tells people about them. The seats live in the voices map
 * of each room, keyed by user id, and enterVoice, leaveVoice and loseVoiceSocket change them and
 * then call tellVoices. A user holds at most one seat per room, and entering a room gives up the
 * seats in others. A lost connection marks the seat and starts a timer instead of removing it at
 * once.
 */
import type { CallParticipant, ChannelVoiceState, VoicePerson } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import type { Service } from '../base/service'
import type { Community, Room, VoiceSeat } from '../base/world'
import { viewersOf } from './serverRights'

/** How long a seat waits for a device that lost its connection. */
const COME_BACK_MS = 30_000

export function voiceStateOf(service: Service, community: Community, room: Room): ChannelVoiceState {
  // A seat whose account no longer exists is left out of the list. An empty nickname falls back to
  // the account's name.
  const participants = [...room.voices].flatMap(([userId, seat]): VoicePerson[] => {
    const account = service.world.accounts.get(userId)
    if (!account) return []
    const member = community.members.get(userId)
    return [
      {
        userId,
        name: member?.nickname || nameOf(account),
        username: account.user.username,
        avatar: account.user.avatar,
        muted: seat.muted,
        deafened: seat.deafened,
        sm: member?.voiceMuted ?? false,
        sd: member?.voiceDeafened ?? false,
        ...(account.kind === 'bot' ? { bot: true } : {}),
      },
    ]
  })
  return { channelId: room.id, serverId: community.id, participants }
}

/** After every change of who sits there, and of how. */
export function tellVoices(service: Service, room: Room): void {
  const community = service.world.communities.get(room.serverId)
  if (!community) return
  const state = voiceStateOf(service, community, room)
  // Two audiences: whoever can see the channel gets the list of people, while those seated in it
  // also get the state of the call below.
  service.live.tell(viewersOf(service.clock, community, room), 'channel:voice:state', state)
  const participants = state.participants.map((person): CallParticipant => {
    const { userId, name, username, avatar, muted, deafened } = person
    const { ping = null, isLost } = room.voices.get(userId) ?? {}
    const state = isLost ? 'reconnecting' : 'connected'
    return { userId, name, username, avatar, muted, deafened, state, ping, sh: false }
  })
  service.live.tell(room.voices.keys(), 'call:state', {
    scope: 'channel',
    channelId: room.id,
    active: participants.length > 0,
    participants,
    invites: [],
    callType: 'audio',
  })
}

/** Nobody sits in two voice channels. */
export function enterVoice(service: Service, room: Room, userId: number, seat: VoiceSeat): void {
  // The seat in this room is spared, so that the lines below can recognise a user who comes back
  // to it.
  for (const other of roomsWith(service, userId)) if (other !== room) leaveVoice(service, other, userId)
  const held = room.voices.get(userId)
  // The same user's other device gives way.
  if (held?.socketId && held.seat !== seat.seat) {
    service.live.send([held.socketId], 'channel:call:user_left', { channelId: room.id, userId })
  }
  const isBack = held?.seat === seat.seat
  // Coming back keeps the same seat object, and with it muted and deafened; just the socket and
  // the lost mark change. Another device brings its own seat, which replaces the held one.
  room.voices.set(userId, isBack ? Object.assign(held, { socketId: seat.socketId, isLost: false }) : seat)
  tellVoices(service, room)
}

export function leaveVoice(service: Service, room: Room, userId: number): void {
  if (!room.voices.has(userId)) return
  // Sent before the delete, so the one who leaves is told as well; tellVoices afterwards reaches
  // those who remain.
  service.live.tell(room.voices.keys(), 'channel:call:user_left', { channelId: room.id, userId })
  room.voices.delete(userId)
  tellVoices(service, room)
}

/** A lost connection may come back; until then its seat is kept. */
export function loseVoiceSocket(service: Service, socketId: string): void {
  for (const room of service.world.rooms.values()) {
    for (const [userId, seat] of room.voices) {
      if (seat.socketId !== socketId) continue
      seat.isLost = true
      tellVoices(service, room)
      // Guards against a timer that has been overtaken. If the seat was lost on socket A and its
      // user returned on B within the 30 seconds, socketId is now B and nothing happens; a seat
      // replaced by another device fails the first comparison.
      const isStillLost = () => room.voices.get(userId) === seat && seat.socketId === socketId
      // unref keeps a waiting timer from holding the process open.
      setTimeout(() => isStillLost() && leaveVoice(service, room, userId), COME_BACK_MS).unref()
    }
  }
}

function roomsWith(service: Service, userId: number): Room[] {
  return [...service.world.rooms.values()].filter((room) => room.voices.has(userId))
}
