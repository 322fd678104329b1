/*
 * Maps what devices send about calls to the functions that change a call. Handlers about a chat's
 * call find chat and call through placeOf, and act or answer according to whether a call goes on.
 * Handlers about a device's own state go through heldSeat, which covers both chat calls and voice
 * rooms and brings along the right way to tell the others. Starting a call passes refusalOf first,
 * then beginCall, then enterCall. Pokes and new calls are limited by counting recent tries.
 */
import { LIMITS } from '@/core/protocol'
import { areFriends, isBlockedBetween, nameOf } from '../accounts/accounts'
import { SECOND } from '../base/clock'
import { type Fields, idOf } from '../base/fields'
import type { Service } from '../base/service'
import type { Events, Incoming } from '../base/sockets'
import type { Account, Chat } from '../base/world'
import { chatOf } from '../chats/chats'
import { heedIncapable, leaveUnreachable, tokenFor } from '../livekit/callNodes'
import { tellVoices } from '../servers/voiceRooms'
import { beginCall, callStateOf, enterCall, leaveCall, refuseCall, tellCall } from './chatCalls'
import { ownCallSeat, ownRoomSeat } from './ownSeat'

const LONGEST_SEAT = 64
/**
 * Six new calls within the window pass and the seventh is refused. Pokes work the same way, with
 * five for each pair.
 */
const CALLS_AT_ONCE = 6
const CALLS_WITHIN = 20 * SECOND
const POKES_AT_ONCE = 5
const POKES_WITHIN = 20 * SECOND
/** A ping that differs by less tells nothing new. */
const PING_STEP_MS = 25

/**
 * Anything but 'video' counts as audio, so a missing or odd value never fails the call.
 */
const callTypeOf = (body: Fields) => (body.raw('callType') === 'video' ? 'video' : 'audio')

/** Calls in private and group chats, and what every device in a call tells of itself. */
export function callEvents(service: Service): Events {
  // The chat id comes under another name in some events, hence the field: call:join sends it as
  // 'id'. The call is undefined when none goes on in the chat.
  const placeOf = ({ me, body }: Incoming, field = 'conversationId') => {
    const { chat } = chatOf(service.world, body.id(field), me.user.id)
    return { chat, call: service.world.calls.get(chat.id) }
  }
  // The seat is the name a device gives itself, kept apart from its socket so that it can be known
  // again after a new connection. Without one it is the empty string.
  const deviceOf = ({ body, socket }: Incoming) => ({
    socketId: socket.id,
    seat: body.optionalText('seat', LONGEST_SEAT) ?? '',
  })

  /** Joins the call that goes on; without one the device hears that it is over. */
  function enter(incoming: Incoming, field?: string): void {
    const { chat, call } = placeOf(incoming, field)
    heedIncapable(service, incoming)
    if (call) enterCall(service, chat, call, incoming.me.user.id, deviceOf(incoming))
    else {
      const payload = { conversationId: chat.id, reason: 'not_found' }
      service.live.send([incoming.socket.id], 'call:ended', payload)
    }
  }

  return {
    'call:initiate': (incoming) => {
      const { me, body, socket } = incoming
      const { chat, call } = placeOf(incoming)
      // Two who call each other at once meet in one call.
      if (call) return enter(incoming)
      const reason = refusalOf(service, chat, me)
      if (reason) {
        service.live.send([socket.id], 'call:rejected', { conversationId: chat.id, reason })
        return
      }
      heedIncapable(service, incoming)
      const callerId = me.user.id
      // Members with a block between them and the caller are not rung, though in a group the call
      // still starts for the rest.
      const rung = [...chat.members.keys()].filter(
        (id) => id !== callerId && !isBlockedBetween(service.world, id, callerId),
      )
      // beginCall has to come first: it puts the call into the world, and enterCall then tells the
      // members a state that is read from there.
      const begun = beginCall(service, chat, { callerId, callType: callTypeOf(body), rung })
      enterCall(service, chat, begun, callerId, deviceOf(incoming))
    },

    'call:accept': (incoming) => enter(incoming),

    'call:join': (incoming) => {
      // Joins with another scope are left alone here.
      if (incoming.body.raw('scope') === 'conv') enter(incoming, 'id')
    },

    'call:reject': (incoming) => {
      const { chat, call } = placeOf(incoming)
      const reason = incoming.body.raw('reason') === 'busy' ? 'busy' : 'declined'
      if (call) refuseCall(service, chat, call, incoming.me.user.id, reason)
    },

    'call:end': (incoming) => {
      const { chat, call } = placeOf(incoming)
      if (call) leaveCall(service, chat, call, incoming.me.user.id)
    },

    'call:queryParticipants': (incoming) => {
      const { chat } = placeOf(incoming)
      service.live.send([incoming.socket.id], 'call:state', callStateOf(service, chat))
    },

    'call:join-room': (incoming) => {
      const held = ownCallSeat(service, incoming, incoming.body.raw('conversationId'))
      // Nobody is told, because the state sent to members does not contain this flag. It starts as
      // false when a device takes a new seat.
      if (held) held.seat.hears = true
    },

    'call:leave-room': (incoming) => {
      const held = ownCallSeat(service, incoming, incoming.body.raw('conversationId'))
      if (held) held.seat.hears = false
    },

    'call:selfState': (incoming) => {
      const { body } = incoming
      const held = heldSeat(service, incoming)
      if (!held) return
      Object.assign(held.seat, { muted: body.flag('muted'), deafened: body.flag('deafened') })
      held.tell()
    },

    'call:ping': (incoming) => {
      const { body, socket } = incoming
      const held = heldSeat(service, incoming)
      if (!held) return
      // The pong goes out before the checks below, so every ping from a seated device is answered,
      // even if its figure is not passed on.
      service.live.send([socket.id], 'call:pong', { t: body.raw('t') })
      const ping = body.has('rtt') ? Math.round(body.number('rtt')) : null
      // The comparison is with the last ping that was told, not the last one received, so slow
      // drift still shows in the end. With 40 stored, 60 is dropped and 65 is told. The first
      // figure passes because its distance from -Infinity is infinite.
      if (ping === null || Math.abs(ping - (held.seat.ping ?? -Infinity)) < PING_STEP_MS) return
      held.seat.ping = ping
      held.tell()
    },

    'call:poke': (incoming) => {
      const { me, body } = incoming
      const userId = body.id('userId')
      const text = body.text('text', LIMITS.poke)
      const held = heldSeat(service, incoming)
      const other = service.world.accounts.get(userId)
      // Both must be in the same call or room. This and the next refusal come before the try is
      // counted, so they use up nothing.
      if (!held?.others.has(userId) || !other) return { ok: false, error: 'not_in_call' }
      // Pokes switched off and a block give the same answer, so the sender cannot tell which it
      // is.
      if (!other.user.pokes || isBlockedBetween(service.world, me.user.id, userId))
        return { ok: false, error: 'off' }
      const key = `poke ${me.user.id} ${userId}`
      service.tries.add(key)
      if (service.tries.count(key, POKES_WITHIN) > POKES_AT_ONCE) return { ok: false, error: 'rate' }
      const from = { id: me.user.id, name: nameOf(me), avatar: me.user.avatar }
      service.live.tell([userId], 'call:poked', { from, at: service.clock.now(), text })
      return { ok: true }
    },

    'voice:token': (incoming) => tokenFor(service, incoming),
    'voice:unreachable': (incoming) => {
      // Reports are heeded from a device that holds a seat itself, not from another device of the
      // same user.
      if (heldSeat(service, incoming)) leaveUnreachable(service, incoming)
    },
  }
}

/**
 * Gives the reason why this person may not start a call here, or null when they may. Both a block
 * and the other's call privacy come out as 'blocked'.
 */
function refusalOf(service: Service, chat: Chat, me: Account): 'blocked' | 'rate' | null {
  const key = `call ${me.user.id}`
  // The try is added before counting, so refused calls count too, and the limit also holds for
  // groups, which skip the checks below.
  service.tries.add(key)
  if (service.tries.count(key, CALLS_WITHIN) > CALLS_AT_ONCE) return 'rate'
  if (chat.kind === 'group') return null
  const otherId = [...chat.members.keys()].find((id) => id !== me.user.id)
  const other = service.world.accounts.get(otherId ?? 0)
  if (chat.kind !== 'private' || !other || isBlockedBetween(service.world, me.user.id, other.user.id))
    return 'blocked'
  const { callPrivacy } = other.user
  // Any privacy other than 'everyone' and 'friends' refuses the call, as 'nobody' does.
  const isWelcome =
    callPrivacy === 'everyone' ||
    (callPrivacy === 'friends' && areFriends(service.world, me.user.id, other.user.id))
  return isWelcome ? null : 'blocked'
}

/** The device's own seat in the call that it speaks of, and how its others hear of a change. */
function heldSeat(service: Service, incoming: Incoming) {
  const id = incoming.body.raw('id')
  if (incoming.body.raw('scope') === 'channel') {
    const held = ownRoomSeat(service, incoming, id)
    if (!held) return null
    const { room, seat } = held
    return { seat, others: room.voices, tell: () => tellVoices(service, room) }
  }
  const held = ownCallSeat(service, incoming, id)
  const chat = service.world.chats.get(idOf(id) ?? 0)
  if (!held || !chat) return null
  return { seat: held.seat, others: held.call.seats, tell: () => tellCall(service, chat) }
}
