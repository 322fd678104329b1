/*
 * Keeps the calls of private and group chats, at most one for each chat, from the first ring to
 * the closing line. beginCall puts a call into the world and sets its timers; enterCall,
 * refuseCall and leaveCall change its seats and invites, and endCall takes it out again. Members
 * are sent the full state after such changes, so their apps need not piece it together. Timers may
 * outlive what they were set for, so they first check that the very same call, or seat, is still
 * in place.
 */
import type { CallInvite, CallParticipant, CallState, IncomingCallEvent } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import { SECOND } from '../base/clock'
import type { Service } from '../base/service'
import type { CallSeat, Chat, ChatCall } from '../base/world'
import { announceMessage } from '../chats/chats'
import { storeMessage } from '../chats/messageStore'

/** How long a call rings for somebody who does not answer. */
const RING_MS = 45 * SECOND
/** The app forgets a call of which it heard nothing for 20 s. */
const REPEAT_MS = 8 * SECOND
/** How long a seat waits for a device that lost its connection. */
const COME_BACK_MS = 30 * SECOND

/**
 * Without a call this gives an inactive state with empty lists, which is also how members learn
 * that one is over.
 */
export function callStateOf(service: Service, chat: Chat): CallState {
  const call = service.world.calls.get(chat.id)
  return {
    scope: 'conv',
    conversationId: chat.id,
    active: call !== undefined,
    participants: call ? participantsOf(service, call) : [],
    invites: call ? invitesOf(call) : [],
    callType: call?.callType ?? 'audio',
  }
}

function participantsOf(service: Service, { seats }: ChatCall): CallParticipant[] {
  return [...seats].flatMap(([userId, seat]) => {
    const account = service.world.accounts.get(userId)
    // A seat whose account is gone is left out rather than failing the whole state.
    if (!account) return []
    const { username, avatar } = account.user
    const { muted, deafened, ping } = seat
    const state = seat.isLost ? 'reconnecting' : 'connected'
    return [{ userId, name: nameOf(account), username, avatar, state, ping, muted, deafened, sh: false }]
  })
}

const invitesOf = ({ invites }: ChatCall): CallInvite[] =>
  [...invites].map(([userId, state]) => ({ userId, state }))

/** After every change, to all members: they show that a call goes on, and may join. */
export function tellCall(service: Service, chat: Chat): void {
  service.live.tell(chat.members.keys(), 'call:state', callStateOf(service, chat))
}

/**
 * Goes to the caller alone; other members see the invites in call:state.
 */
function tellInvites(service: Service, call: ChatCall): void {
  const payload = { conversationId: call.chatId, invites: invitesOf(call) }
  service.live.tell([call.callerId], 'call:invites', payload)
}

function ringOf(service: Service, chat: Chat, { callerId, callType }: ChatCall): IncomingCallEvent {
  const caller = service.world.accounts.get(callerId)
  return {
    conversationId: chat.id,
    callerId,
    callerName: caller ? nameOf(caller) : '',
    callerAvatar: caller?.user.avatar ?? null,
    isGroup: chat.kind === 'group',
    groupName: chat.kind === 'group' ? chat.name : null,
    callType,
  }
}

/**
 * Replaces whatever call the chat had, so the caller must have checked that none goes on. The one
 * who calls gets no seat here: enterCall has to follow.
 */
export function beginCall(
  service: Service,
  chat: Chat,
  begun: Pick<ChatCall, 'callerId' | 'callType'> & { rung: number[] },
): ChatCall {
  const { callerId, callType, rung } = begun
  const call: ChatCall = {
    chatId: chat.id,
    callerId,
    callType,
    answeredAt: null,
    seats: new Map(),
    invites: new Map(rung.map((userId) => [userId, 'ringing'])),
  }
  service.world.calls.set(chat.id, call)
  writeLine(service, chat, call, 'call_started')
  service.live.tell(rung, 'call:incoming', ringOf(service, chat, call))
  // Compares the call itself and not just whether there is one: if this call ends after 10 s and
  // another starts, the old timer must not expire the new call's ring.
  const goesOn = () => service.world.calls.get(chat.id) === call
  setTimeout(() => goesOn() && expireRing(service, chat, call), RING_MS).unref()
  // At 8 s apart, two repeats fall within the 20 s after which an app forgets, so one may be lost.
  // The interval stops itself at its first tick after the call has ended.
  const repeat = setInterval(() => {
    if (goesOn()) tellCall(service, chat)
    else clearInterval(repeat)
  }, REPEAT_MS).unref()
  return call
}

/** A notice wakes an app: what rang before it was there rings on in it. */
export function ringOnArrival(service: Service, userId: number, socketId: string): void {
  for (const call of service.world.calls.values()) {
    const chat = service.world.chats.get(call.chatId)
    if (chat && call.invites.get(userId) === 'ringing')
      service.live.send([socketId], 'call:incoming', ringOf(service, chat, call))
  }
}

/** Whoever has not answered by now is rung no longer. */
export function expireRing(service: Service, chat: Chat, call: ChatCall): void {
  const silent = [...call.invites].filter(([, state]) => state === 'ringing').map(([userId]) => userId)
  // Everybody has answered or declined, so there is nothing to tell and the call is left as it is.
  if (!silent.length) return
  for (const userId of silent) call.invites.set(userId, 'expired')
  tellInvites(service, call)
  service.live.tell(silent, 'call:cancelled', { conversationId: chat.id, reason: 'expired' })
  // A private call with the caller alone in it ends here, and since nobody answered, its line says
  // 'call_missed'. A group call goes on.
  if (chat.kind === 'private' && call.seats.size < 2) endCall(service, chat, 'no_answer')
  else tellCall(service, chat)
}

/** Enters the call, or comes back to it. The user's other device gives way. */
export function enterCall(
  service: Service,
  chat: Chat,
  call: ChatCall,
  userId: number,
  device: Pick<CallSeat, 'socketId' | 'seat'>,
): void {
  const held = call.seats.get(userId)
  // Another seat name means another device, which takes the place; the old one must be told, or it
  // would believe itself still in the call.
  if (held && held.seat !== device.seat) {
    const payload = { conversationId: chat.id, reason: 'replaced' }
    service.live.send([held.socketId], 'call:cancelled', payload)
  }
  const fresh: CallSeat = {
    ...device,
    muted: false,
    deafened: false,
    ping: null,
    isLost: false,
    hears: false,
  }
  // A returning device keeps its muted, deafened, hears and ping values and gets its new socket,
  // while another device starts afresh. Either way a new object goes in: the timer in
  // loseCallSocket knows by this that the lost seat was taken again, so changing the old one in
  // place would get the user thrown out.
  call.seats.set(userId, held?.seat === device.seat ? { ...held, ...device, isLost: false } : fresh)
  // Runs when somebody other than the caller takes a seat without holding one. A return or a
  // change of device is no new answer, and answeredAt keeps the time of the first.
  if (userId !== call.callerId && !held) {
    call.answeredAt ??= service.clock.now()
    call.invites.set(userId, 'answered')
    service.live.tell([call.callerId], 'call:accepted', { conversationId: chat.id })
    tellInvites(service, call)
  }
  tellCall(service, chat)
}

export function refuseCall(
  service: Service,
  chat: Chat,
  call: ChatCall,
  userId: number,
  reason: 'busy' | 'declined',
): void {
  // A late or repeated refusal does nothing, so a user who answered on one device cannot be marked
  // as declined from another.
  if (call.invites.get(userId) !== 'ringing') return
  // Being busy is stored as 'declined' too; the difference reaches the caller in the event below.
  // The call itself stays until somebody leaves it.
  call.invites.set(userId, 'declined')
  service.live.tell([call.callerId], 'call:rejected', { conversationId: chat.id, reason })
  tellInvites(service, call)
  tellCall(service, chat)
}

export function leaveCall(service: Service, chat: Chat, call: ChatCall, userId: number): void {
  // Without a seat there is nothing to leave, so a second call:end is harmless.
  if (!call.seats.delete(userId)) return
  if (chat.kind === 'private' || call.seats.size === 0) endCall(service, chat, 'ended')
  else tellCall(service, chat)
}

function endCall(service: Service, chat: Chat, reason: string): void {
  const call = service.world.calls.get(chat.id)
  if (!call) return
  // Taken out before tellCall, which reads the world and would otherwise still report an active
  // call. It also makes a second endCall return early.
  service.world.calls.delete(chat.id)
  service.live.tell(chat.members.keys(), 'call:ended', { conversationId: chat.id, reason })
  tellCall(service, chat)
  // Whether anybody but the caller ever entered decides the line, not the reason: a caller who
  // gives up while it rings leaves 'call_missed'.
  writeLine(service, chat, call, call.answeredAt === null ? 'call_missed' : 'call_ended')
}

function writeLine(
  service: Service,
  chat: Chat,
  { callerId, callType, answeredAt }: ChatCall,
  event: 'call_started' | 'call_ended' | 'call_missed',
): void {
  // The type is written for video calls alone, and the duration for ended ones. It counts from the
  // first answer, not from the ring, in whole seconds: 65.4 becomes 65.
  const content = JSON.stringify({
    event,
    ...(callType === 'video' && { callType }),
    ...(event === 'call_ended' && {
      duration: Math.round((service.clock.now() - (answeredAt ?? 0)) / SECOND),
    }),
  })
  announceMessage(service, chat, storeMessage(service, chat, { senderId: callerId, type: 'system', content }))
}

/** Who leaves the chat leaves its call, whatever their app does. */
export function putOutOfCall(service: Service, chat: Chat, userId: number): void {
  const call = service.world.calls.get(chat.id)
  if (!call) return
  // Removing the invite keeps ringOnArrival from ringing a user who is no longer in the chat. The
  // notice goes out even if they held no seat; leaveCall then does nothing.
  call.invites.delete(userId)
  service.live.tell([userId], 'call:cancelled', { conversationId: chat.id, reason: 'left' })
  leaveCall(service, chat, call, userId)
}

/** A lost connection may come back; until then its seat is kept. */
export function loseCallSocket(service: Service, socketId: string): void {
  for (const call of service.world.calls.values()) {
    const chat = service.world.chats.get(call.chatId)
    for (const [userId, seat] of call.seats) {
      // Matched by socket, so when a replaced device disconnects, the seat that its successor
      // holds is untouched.
      if (!chat || seat.socketId !== socketId) continue
      seat.isLost = true
      tellCall(service, chat)
      // Coming back puts a new seat object in, so this timer then finds another one and does
      // nothing. If the device is lost once more, that loss gets its own full 30 s.
      const isStillLost = () => service.world.calls.get(chat.id) === call && call.seats.get(userId) === seat
      setTimeout(() => isStillLost() && leaveCall(service, chat, call, userId), COME_BACK_MS).unref()
    }
  }
}
