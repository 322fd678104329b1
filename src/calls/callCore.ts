import type { User } from '@/core/protocol'
import { emit } from '@/core/service/socket'
import { showOngoingCall } from '@/platform/notices/callNotices'
import { setCallPrefsListener } from './callPrefs'
import type { Call, CallState, CallStore } from './callState'
import type { EngineSwitch } from './engine/engineSwitch'
import { LeftCalls } from './leftCalls'
import { afterLeaving } from './ongoingRules'
import { typingGuard } from './typingGuard'

/** What the parts of the call store share beside its state. */
export interface CallCore {
  get: () => CallStore
  set: (patch: Partial<CallState>) => void
  /** The signed-in user, whose calls these are. */
  user: User | null
  engine: EngineSwitch | null
  /** Tells this call on this device from every other; kept over reconnects. */
  seat: string | null
  routeEvents: { remove(): void } | null
  /** How often the sound of the current call was started anew. */
  restarts: number
  left: LeftCalls
  /** The voice channel that the user left for the current call. */
  cameFrom: Call | null
  /** Whose voice does not come through, the user's or others', whatever the service says. */
  away: ReadonlyMap<number, 'connecting' | 'reconnecting'>
  isCurrent: (scope: Call['scope'], id: number) => boolean
  /** This is the current call, and the service has been told so. */
  hasEntered: (scope: Call['scope'], id: number) => boolean
  /** Ends the current call here; the service knows already. */
  teardown: (notice?: string) => void
  /** Tells the service, then ends the current call. */
  leave: (notice?: string) => void
}

/** At once or not at all: held back for long, it would end the call that another device has joined since. */
export function signalLeaving({ scope, id }: Pick<Call, 'scope' | 'id'>): void {
  if (scope === 'channel') emit('channel:call:leave', { channelId: id })
  else emit('call:end', { conversationId: id })
}

export function createCallCore(get: () => CallStore, set: (patch: Partial<CallState>) => void): CallCore {
  const core: CallCore = {
    get,
    set,
    user: null,
    engine: null,
    seat: null,
    routeEvents: null,
    restarts: 0,
    left: new LeftCalls(),
    cameFrom: null,
    away: new Map(),

    isCurrent(scope, id) {
      const { call } = get()
      return call?.scope === scope && call.id === id
    },

    hasEntered: (scope, id) => core.isCurrent(scope, id) && !core.left.isAwaited({ scope, id }),

    teardown(notice) {
      setCallPrefsListener(null)
      core.routeEvents?.remove()
      core.routeEvents = null
      const { engine } = core
      core.engine = null
      engine?.stop()
      void showOngoingCall(null)
      core.seat = null
      core.away = new Map()
      typingGuard.callEnded()
      set({
        phase: 'idle',
        call: null,
        participants: [],
        interrupted: false,
        levels: {},
        selfLevel: 0,
        selfSpeaking: false,
        notice: notice ?? null,
        audioRoute: null,
        headsetThere: false,
      })
    },

    leave(notice) {
      const { call, participants } = get()
      if (call && core.hasEntered(call.scope, call.id)) {
        const isKnown = participants.some(({ userId }) => userId === core.user?.id)
        core.left.add(call, { isDeclined: false, isKnown })
        signalLeaving(call)
      }
      if (call?.scope === 'conv')
        set({ ongoing: afterLeaving(get().ongoing, call.id, call.isGroup, core.user?.id) })
      core.teardown(notice)
    },
  }
  return core
}
