import { shownName } from '@/core/displayNames'
import { keepSame, without } from '@/core/keepSame'
import type { CallParticipant, CallState as CallStateEvent } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { readId, textOf, textOrNull } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { callSound } from '@/platform/sound/callSound'
import { type CallCore, signalLeaving } from './callCore'
import { joinAgain } from './callEntry'
import { incomingDecision, outgoingRingOutcome, rejectedPlan } from './callRules'
import type { CallActions, IncomingCall } from './callState'
import { setServerVadGate } from './engine/vadGate'
import { lkFlag } from './livekit/lkFlag'
import { signal } from './signal'

const RING_MS = 45_000

const REJECTED = {
  blocked: 'call.blocked',
  rate: 'call.tooFast',
  busy: 'call.userBusy',
  declined: 'call.rejected',
} as const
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
  const { get, set, isCurrent, leave, teardown, left } = core
  let ringTimer: ReturnType<typeof setTimeout> | undefined

  const ringsFor = (conversationId: number) => get().incoming?.conversationId === conversationId
  const stopRing = (conversationId: number) => {
    if (ringsFor(conversationId)) set({ incoming: null })
  }
  const isOther = ({ userId }: CallParticipant) => userId !== core.user?.id
  const conversation = (id: number) => ({ scope: 'conv', id }) as const
  const query = (conversationId: number) => signal('call:queryParticipants', { conversationId })

  /** On a slow line the service still speaks of the last call in a chat, until it has named the user in the new one. */
  const isOfThisCall = (conversationId: number) =>
    isCurrent('conv', conversationId) && !get().participants.every(isOther)

  /** To the call that the user is in here, whatever the service thinks. */
  function comeBack(): void {
    const { call } = get()
    if (!call || !core.engine || !core.seat) return
    joinAgain(call)({ seat: core.seat, lk: lkFlag() })
    core.engine.rejoinRoom()
  }

  const withoutOngoing = (conversationId: number) => without(get().ongoing, [conversationId])

  /** Those who left take their sound with them. Who has not changed is not drawn again. */
  function nowInCall(listed: CallParticipant[]): { participants: CallParticipant[] } {
    const { participants } = get()
    const stay = new Set(listed.map(({ userId }) => userId))
    for (const { userId } of participants) if (!stay.has(userId)) core.engine?.forgetPeer(userId)
    const isAway = ({ userId }: CallParticipant) => core.away.includes(userId)
    const now = listed.map((one) => (isAway(one) ? { ...one, state: 'reconnecting' as const } : one))
    return { participants: keepSame(participants, now) }
  }

  function takeChannelState({ active, participants }: CallStateEvent): void {
    if (!active) return teardown(t('call.ended'))
    set(nowInCall(participants))
  }

  function takeConversationState(conversationId: number, state: CallStateEvent): void {
    const { active, participants, invites, callType } = state
    const invite = invites.find(({ userId }) => userId === core.user?.id)
    if (!active || (invite && invite.state !== 'ringing')) stopRing(conversationId)
    if (participants.every(isOther)) left.noteKnown(conversation(conversationId))

    const entry = { participants, callType: callType ?? null, updatedAt: Date.now() }
    const others = withoutOngoing(conversationId)
    set({ ongoing: active && participants.length ? { ...others, [conversationId]: entry } : others })

    const { call, phase } = get()
    if (!call || !isCurrent('conv', conversationId) || left.isUnheard(conversation(conversationId))) return
    const wasNamed = isOfThisCall(conversationId)
    const isNamed = !participants.every(isOther)
    if (!wasNamed && !isNamed) return
    if (!active) return teardown(t('call.ended'))
    const begins = participants.some(isOther) && (phase === 'outgoing' || call.startedAt === null)
    // Put out by the service, as after a long sleep or by another device: nobody would hear the user.
    const isPutOut = !isNamed
    set({
      ...nowInCall(participants),
      ...(begins && { phase: 'active', call: { ...call, startedAt: Date.now() } }),
    })
    if (isPutOut) comeBack()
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
      for (const place of left.unknown()) if (!isCurrent(place.scope, place.id)) signalLeaving(place)
      comeBack()
      const ringing = incoming?.conversationId
      if (ringing) query(ringing)
      for (const id of Object.keys(ongoing).map(Number)) if (id !== ringing) query(id)
    },

    'call:incoming': (event) => {
      const { conversationId, callerId, callerName, callerAvatar, groupName, callType } = event
      if (!core.user || callerId === core.user.id) return
      const isGroup = Boolean(event.isGroup)
      const decision = incomingDecision({
        inThisCall: isCurrent('conv', conversationId),
        ringingFor: get().incoming?.conversationId ?? null,
        conversationId,
        isGroup,
      })
      if (decision === 'ignore') return
      const name = shownName(callerId, textOf(callerName))
      if (decision === 'busy') {
        set({ notice: t('call.incomingWhileBusy', { name: isolate(name) }) })
        signal('call:reject', { conversationId, reason: 'busy' })
        return
      }
      clearTimeout(ringTimer)
      set({
        incoming: {
          conversationId,
          callerId,
          callerName: name,
          callerAvatar: textOrNull(callerAvatar),
          isGroup,
          groupName: textOrNull(groupName),
          callType: readCallType(callType),
        },
      })
      ringTimer = setTimeout(() => stopRing(conversationId), RING_MS)
    },

    'call:accepted': ({ conversationId }) => {
      const { call, phase } = get()
      if (call && isOfThisCall(conversationId) && phase === 'outgoing')
        set({ phase: 'active', call: { ...call, startedAt: Date.now() } })
    },

    'call:rejected': ({ conversationId, reason }) => {
      if (!isCurrent('conv', conversationId)) return
      const plan = rejectedPlan(reason, get().phase)
      const notice = t(REJECTED[plan.notice])
      if (plan.leave === 'local') teardown(notice)
      else if (plan.leave === 'hangup') leave(notice)
      else set({ notice })
    },

    'call:invites': ({ conversationId, invites }) => {
      const { phase, participants } = get()
      if (!isCurrent('conv', conversationId) || phase !== 'outgoing' || participants.some(isOther)) return
      const outcome = outgoingRingOutcome(invites)
      if (outcome) leave(t(UNANSWERED[outcome]))
    },

    'call:ended': ({ conversationId, reason }) => {
      left.noteKnown(conversation(conversationId))
      set({ ongoing: withoutOngoing(conversationId) })
      stopRing(conversationId)
      const isOver = isCurrent('conv', conversationId) && reason === 'not_found'
      if (isOver || isOfThisCall(conversationId)) teardown(endedText(reason))
    },

    'call:cancelled': ({ conversationId, reason }) => {
      stopRing(conversationId)
      if (!isCurrent('conv', conversationId)) return
      if (reason === 'replaced') teardown(t('call.replaced'))
      else if (reason === 'left') teardown()
    },

    'channel:call:user_left': ({ channelId, userId }) => {
      if (userId !== core.user?.id) return
      const place = { scope: 'channel', id: channelId } as const
      const isEcho = left.isEcho(place)
      left.forget(place)
      if (!isEcho && isCurrent('channel', channelId)) teardown(t('call.ended'))
    },

    'channel:call:refused': ({ channelId, reason }) => {
      if (get().call && !isCurrent('channel', channelId)) return
      teardown(t(reason === 'no_connect' ? 'call.noConnect' : 'call.voiceGone'))
    },

    'channel:call:moved': ({ fromChannelId, toChannelId, toName, by, serverId }) => {
      const { call } = get()
      if (!isCurrent('channel', fromChannelId) || !readId(toChannelId) || toChannelId === fromChannelId)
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
      if (scope === 'channel' && channelId && isCurrent('channel', channelId)) takeChannelState(state)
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
