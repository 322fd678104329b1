import { shownName } from '@/core/displayNames'
import { keepSame, without } from '@/core/keepSame'
import type { CallInvite, CallParticipant, CallState as CallStateEvent } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { readId, textOf, textOrNull } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { callSound } from '@/platform/sound/callSound'
import { type CallCore, signalLeaving } from './callCore'
import { decline, joinAgain, placeCall } from './callEntry'
import { incomingDecision, outgoingRingOutcome, rejectedPlan } from './callRules'
import type { CallActions, IncomingCall } from './callState'
import { declinedCalls, RING_MS } from './declinedCalls'
import { setServerVadGate } from './engine/vadGate'
import { lkFlag } from './livekit/lkFlag'
import { isExpected } from './ringing/expectedRing'
import { signal } from './signal'

const REJECTED = {
  blocked: 'call.blocked',
  rate: 'call.tooFast',
  busy: 'call.userBusy',
  declined: 'call.rejected',
} as const
const REFUSED: Partial<Record<string, TextKey>> = {
  no_connect: 'call.noConnect',
  full: 'srv.manage.moveErrFull',
}
const UNANSWERED = { no_answer: 'call.noAnswer', declined: 'call.rejected', ended: 'call.ended' } as const

function endedText(reason: string): string {
  if (reason === 'no_answer') return t('call.noAnswer')
  if (reason === 'rejected') return t('call.rejected')
  return t(reason === 'not_found' ? 'call.alreadyEnded' : 'call.ended')
}

/** Anything else in a list would break each screen that shows the call. */
const isPerson = (one: { userId: number } | null) => readId(one?.userId) > 0

const readParticipants = (listed: CallParticipant[]): CallParticipant[] =>
  listed.filter(isPerson).map((person) => ({
    ...person,
    name: textOf(person.name),
    username: textOf(person.username),
    avatar: textOrNull(person.avatar),
  }))

const readCallType = (callType: unknown) => (callType === 'video' ? 'video' : 'audio')

/** What the service tells of calls. */
export function createSignalling(
  core: CallCore,
  joinChannel: CallActions['joinChannel'],
): { handlers: SocketHandlers; onIncoming: (incoming: IncomingCall | null) => void } {
  const { get, set, hasEntered, leave, teardown, left } = core
  let ringTimer: ReturnType<typeof setTimeout> | undefined

  const ringsFor = (conversationId: number) => get().incoming?.conversationId === conversationId
  const stopRing = (conversationId: number) => {
    declinedCalls.forget(conversationId)
    if (ringsFor(conversationId)) set({ incoming: null })
  }
  const isOther = ({ userId }: CallParticipant) => userId !== core.user?.id
  const conversation = (id: number) => ({ scope: 'conv', id }) as const
  const query = (conversationId: number) => signal('call:queryParticipants', { conversationId })

  /** Until the service has named the user in the call, it may speak of one that others had there before. */
  const isOfThisCall = (conversationId: number) =>
    hasEntered('conv', conversationId) && !get().participants.every(isOther)

  /** To the call that the user is in here, whatever the service thinks. */
  function comeBack(enter = joinAgain): void {
    const { call } = get()
    if (!call || !core.engine || !core.seat) return
    enter(call)({ seat: core.seat, lk: lkFlag() })
    core.engine.rejoinRoom()
  }

  const withoutOngoing = (conversationId: number) => without(get().ongoing, [conversationId])

  /** Those who left take their sound with them. Who has not changed is not drawn again. */
  function nowInCall(listed: CallParticipant[]): { participants: CallParticipant[] } {
    const { participants } = get()
    const stay = new Set(listed.map(({ userId }) => userId))
    for (const { userId } of participants) if (!stay.has(userId)) core.engine?.forgetPeer(userId)
    const now = listed.map((one) => ({ ...one, state: core.away.get(one.userId) ?? one.state }))
    return { participants: keepSame(participants, now) }
  }

  function takeChannelState({ active, participants }: CallStateEvent): void {
    if (!active) return teardown(t('call.ended'))
    set(nowInCall(participants))
  }

  /** The caller's app ends a call that nobody is left to answer. */
  function takeInvites(conversationId: number, invites: CallInvite[]): void {
    const { phase, participants } = get()
    if (!hasEntered('conv', conversationId) || phase !== 'outgoing' || participants.some(isOther)) return
    const outcome = outgoingRingOutcome(invites)
    if (outcome) leave(t(UNANSWERED[outcome]))
  }

  function takeConversationState(conversationId: number, state: CallStateEvent): void {
    const { active, participants, invites, callType } = state
    const invite = invites.find(({ userId }) => userId === core.user?.id)
    if (!active || (invite && invite.state !== 'ringing')) stopRing(conversationId)
    const isIn = !participants.every(isOther)
    const isOld = left.hear(conversationId, { active, isIn })

    const entry = { participants, callType: callType ?? null, updatedAt: Date.now() }
    const others = withoutOngoing(conversationId)
    // Nobody is to join what they have just left.
    if (!isOld)
      set({ ongoing: active && participants.length ? { ...others, [conversationId]: entry } : others })

    const { call, phase } = get()
    if (!call || !hasEntered('conv', conversationId) || (!isIn && !isOfThisCall(conversationId))) return
    if (!active) return teardown(t('call.ended'))
    const begins = participants.some(isOther) && (phase === 'outgoing' || call.startedAt === null)
    set({
      ...nowInCall(participants),
      ...(begins && { phase: 'active', call: { ...call, startedAt: Date.now() } }),
    })
    // Put out by the service, as after a long sleep or by another device: nobody would hear the user.
    if (!isIn) comeBack()
    // A refusal may have come while the line was away.
    else takeInvites(conversationId, invites)
  }

  const handlers: SocketHandlers = {
    'voice:config': ({ transport, vadGate }) => {
      setServerVadGate(vadGate)
      if (typeof vadGate === 'boolean') callSound.setVadGate(vadGate)
      set({ transport: transport === 'webrtc' ? 'webrtc' : 'relay' })
    },

    connect() {
      const { incoming, ongoing } = get()
      // The line may have been dead already when they were left: the others would wait.
      for (const place of left.unheard()) if (!hasEntered(place.scope, place.id)) signalLeaving(place)
      const refused = declinedCalls.tellAgain()
      comeBack()
      const ringing = incoming ? [incoming.conversationId] : []
      new Set([...refused, ...ringing, ...Object.keys(ongoing).map(Number)]).forEach(query)
    },

    'call:incoming': (event) => {
      const { conversationId, callerId, callerName, callerAvatar, groupName, callType } = event
      if (!core.user || callerId === core.user.id || declinedCalls.has(conversationId)) return
      const isGroup = Boolean(event.isGroup)
      // A new call rings, so the last one is over.
      left.hear(conversationId)
      const { incoming } = get()
      const decision = incomingDecision({
        inThisCall: core.isCurrent('conv', conversationId),
        ringingFor: incoming?.conversationId ?? null,
        conversationId,
        isGroup,
        isChosen: isExpected(conversationId),
      })
      if (decision === 'ignore') return
      const ringing: IncomingCall = {
        conversationId,
        callerId,
        callerName: shownName(callerId, textOf(callerName)),
        callerAvatar: textOrNull(callerAvatar),
        isGroup,
        groupName: textOrNull(groupName),
        callType: readCallType(callType),
      }
      // Only one rings at a time.
      const other = decision === 'busy' ? ringing : incoming
      if (other && !other.isGroup) {
        set({ notice: t('call.incomingWhileBusy', { name: isolate(other.callerName) }) })
        decline(core, other, 'busy')
      }
      if (decision === 'busy') return
      clearTimeout(ringTimer)
      set({ incoming: ringing })
      ringTimer = setTimeout(() => stopRing(conversationId), RING_MS)
    },

    'call:accepted': ({ conversationId }) => {
      const { call, phase } = get()
      if (call && isOfThisCall(conversationId) && phase === 'outgoing')
        set({ phase: 'active', call: { ...call, startedAt: Date.now() } })
    },

    'call:rejected': ({ conversationId, reason }) => {
      const plan = rejectedPlan(reason, get().phase)
      if (plan.leave === 'local' && left.end(conversation(conversationId))) return
      if (!hasEntered('conv', conversationId)) return
      const notice = t(REJECTED[plan.notice])
      if (plan.leave === 'local') teardown(notice)
      else if (plan.leave === 'hangup') leave(notice)
      else set({ notice })
    },

    'call:invites': ({ conversationId, invites }) => takeInvites(conversationId, invites),

    'call:ended': ({ conversationId, reason }) => {
      set({ ongoing: withoutOngoing(conversationId) })
      stopRing(conversationId)
      if (isOfThisCall(conversationId)) teardown(endedText(reason))
      else if (reason !== 'not_found') left.hear(conversationId)
      // Of a call that is not there only who wants to join it hears.
      else if (!hasEntered('conv', conversationId)) left.end(conversation(conversationId))
      // One that was placed over a dead line has never reached the service.
      else if (get().call?.startedAt === null) comeBack(placeCall)
      else teardown(endedText(reason))
    },

    'call:cancelled': ({ conversationId, reason }) => {
      stopRing(conversationId)
      if (!hasEntered('conv', conversationId)) return
      if (reason === 'replaced') teardown(t('call.replaced'))
      else if (reason === 'left') teardown()
    },

    'channel:call:user_left': ({ channelId, userId }) => {
      if (userId !== core.user?.id) return
      const isEcho = left.end({ scope: 'channel', id: channelId })
      if (!isEcho && hasEntered('channel', channelId)) teardown(t('call.ended'))
    },

    'channel:call:refused': ({ channelId, reason }) => {
      const { call, participants } = get()
      if (call && !hasEntered('channel', channelId)) return
      const notice = t(REFUSED[reason] ?? 'call.voiceGone')
      // Nobody loses the channel that they sit in to one that does not let them in.
      const last = call && participants.every(isOther) ? core.cameFrom : null
      teardown(notice)
      if (last) void joinChannel({ id: last.id, name: last.title, serverId: last.serverId ?? 0 }, notice)
    },

    'channel:call:moved': ({ fromChannelId, toChannelId, toName, by, serverId }) => {
      const { call } = get()
      if (!hasEntered('channel', fromChannelId) || !readId(toChannelId) || toChannelId === fromChannelId)
        return
      const name = String(toName ?? '')
      const mover = by?.name || t('call.movedBySomeone')
      const notice = t('call.movedYou', { name: isolate(mover), channel: isolate(name) })
      const server = call?.serverId ?? (Number(serverId) || 0)
      void joinChannel({ id: toChannelId, name, serverId: server }, notice)
    },

    'call:state': (event) => {
      const { scope, channelId, conversationId, participants, invites } = event
      const state = {
        ...event,
        participants: readParticipants(participants),
        invites: invites.filter(isPerson),
      }
      if (scope === 'channel' && channelId && hasEntered('channel', channelId)) takeChannelState(state)
      if (scope === 'conv' && conversationId) takeConversationState(conversationId, state)
    },
  }

  return {
    handlers,
    onIncoming(incoming) {
      if (!incoming) clearTimeout(ringTimer)
    },
  }
}
