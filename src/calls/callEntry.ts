import type { CallType } from '@/core/protocol'
import { getSocket } from '@/core/service/socket'
import { t } from '@/i18n/text'
import { askMicrophone, askNotifications } from '@/platform/otherApps/askPermissions'
import type { CallCore } from './callCore'
import type { CallPhase } from './callRules'
import type { Call, CallActions, CallConversation, IncomingCall } from './callState'
import { declinedCalls } from './declinedCalls'
import { lkFlag } from './livekit/lkFlag'
import { afterLeaving, ongoingFresh, ongoingHasSomeone } from './ongoingRules'
import { newSeat } from './seat'
import { signal } from './signal'

type EntryAction =
  'startCall' | 'acceptIncoming' | 'canAnswer' | 'declineIncoming' | 'joinOngoing' | 'joinChannel'

type Join = (seat: { seat: string; lk: 0 | 1 }) => void

interface Media {
  startMedia: (call: Call) => Promise<void>
  startCamera: () => Promise<unknown>
}

/** Placing, answering and joining calls. */
export function createEntry(core: CallCore, media: Media): Pick<CallActions, EntryAction> {
  const { get, set, isCurrent } = core

  const canAnswer = () => Boolean(getSocket()?.connected) && get().transport !== null

  async function refusal(): Promise<string | null> {
    if (!canAnswer()) return t('call.notConnected')
    if (get().transport !== 'relay') return t('call.webrtcUnsupported')
    if (!(await askMicrophone())) return t('call.micDenied')
    void askNotifications()
    return null
  }

  /** false when the call cannot be entered; the notice tells why. */
  async function preflight(): Promise<boolean> {
    const { user } = core
    const notice = await refusal()
    // The question may have stood open while the user signed out.
    if (core.user?.id !== user?.id) return false
    if (notice) set({ notice })
    return !notice
  }

  function enter(call: Call, phase: CallPhase, join: Join, notice: string | null = null): void {
    // The question for the microphone may have stood open while a second touch entered this very call.
    if (isCurrent(call.scope, call.id)) return
    const last = get().call
    if (last) core.leave()
    core.cameFrom = last?.scope === 'channel' ? last : null
    const { incoming } = get()
    const ringsHere = call.scope === 'conv' && incoming?.conversationId === call.id
    set({ phase, call, participants: [], notice, incoming: ringsHere ? null : incoming })
    if (call.scope === 'conv') declinedCalls.forget(call.id)
    core.restarts = 0
    const seat = newSeat()
    core.seat = seat
    core.left.enterAfter(call, () => {
      if (core.seat !== seat) return
      join({ seat, lk: lkFlag() })
      // Nobody waits for the sound: the call is shown while it starts, and ends by itself when it fails.
      void media.startMedia(call)
    })
  }

  const joinChannel: CallActions['joinChannel'] = async ({ id, name, serverId }, notice) => {
    if (isCurrent('channel', id)) return true
    if (!(await preflight())) return false
    const call: Call = {
      scope: 'channel',
      id,
      serverId,
      isGroup: true,
      title: name,
      callType: 'audio',
      startedAt: Date.now(),
    }
    enter(call, 'active', joinAgain(call), notice)
    return true
  }

  return {
    canAnswer,
    joinChannel,

    async startCall(conversation, callType = 'audio') {
      const { id } = conversation
      if (isCurrent('conv', id)) return true
      if (!(await preflight())) return false
      const call = { ...callIn(conversation, callType), startedAt: null }
      enter(call, call.isGroup ? 'active' : 'outgoing', placeCall(call))
      if (callType === 'video') void media.startCamera()
      return true
    },

    async acceptIncoming() {
      const { incoming } = get()
      if (!incoming || !(await preflight()) || get().incoming !== incoming) return false
      const { conversationId, isGroup, groupName, callerName, callType } = incoming
      const call: Call = {
        scope: 'conv',
        id: conversationId,
        isGroup,
        title: (isGroup && groupName) || callerName,
        callType,
        startedAt: Date.now(),
      }
      set({ incoming: null })
      enter(call, 'active', (seat) => signal('call:accept', { conversationId, ...seat }))
      if (callType === 'video') void media.startCamera()
      return true
    },

    declineIncoming() {
      const { incoming } = get()
      set({ incoming: null })
      if (incoming) decline(core, incoming)
    },

    async joinOngoing(conversation) {
      const { id } = conversation
      if (isCurrent('conv', id)) return true
      const { [id]: entry, ...others } = get().ongoing
      if (!ongoingFresh(entry, Date.now()) || !ongoingHasSomeone(entry)) {
        set({ ongoing: others, notice: t('call.alreadyEnded') })
        return false
      }
      if (!(await preflight())) return false
      const call = callIn(conversation, 'audio')
      enter(call, 'active', joinAgain(call))
      return true
    },
  }
}

export function decline(
  core: CallCore,
  { conversationId, isGroup }: Pick<IncomingCall, 'conversationId' | 'isGroup'>,
  reason?: 'busy',
): void {
  declinedCalls.add({ conversationId, ...(reason && { reason }) })
  // That of a group goes on, and can be joined.
  if (isGroup) return
  // Who calls back at once must not take its end for that of the new call.
  core.left.add({ scope: 'conv', id: conversationId, isGroup }, { isDeclined: true, isKnown: true })
  core.set({ ongoing: afterLeaving(core.get().ongoing, conversationId, isGroup) })
}

function callIn({ id, type, name }: CallConversation, callType: CallType): Call {
  return { scope: 'conv', id, isGroup: type === 'group', title: name, callType, startedAt: Date.now() }
}

export function placeCall({ id, callType }: Call): Join {
  return (seat) => signal('call:initiate', { conversationId: id, callType, ...seat })
}

/** Joins a call that goes on, or comes back to it after a lost connection. */
export function joinAgain({ scope, id, callType }: Call): Join {
  return (seat) => {
    if (scope === 'channel') signal('channel:call:join', { channelId: id, callType, mv: 1, ...seat })
    else signal('call:join', { scope, id, callType, ...seat })
  }
}
