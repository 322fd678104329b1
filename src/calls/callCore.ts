import { afterLeaving } from '@/calls/ringing/ongoingRules'
import type { User } from '@/core/protocol'
import { setCallPrefsListener } from './callPrefs'
import type { Call, CallState, CallStore } from './callState'
import type { EngineSwitch } from './engine/engineSwitch'
import { signal } from './signal'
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
  /** Epoch ms, by channel: the service's echo of leaving may come later. */
  channelLeftAt: Map<number, number>
  /** The conversation whose call was left last. */
  lastLeft: { id: number; at: number } | null
  isCurrent: (scope: Call['scope'], id: number) => boolean
  /** Ends the current call here; the service knows already. */
  teardown: (notice?: string) => void
  /** Tells the service, then ends the current call. */
  leave: (notice?: string) => void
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
    channelLeftAt: new Map(),
    lastLeft: null,

    isCurrent(scope, id) {
      const { call } = get()
      return call?.scope === scope && call.id === id
    },

    teardown(notice) {
      setCallPrefsListener(null)
      core.routeEvents?.remove()
      core.routeEvents = null
      const { engine } = core
      core.engine = null
      engine?.stop()
      core.seat = null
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
      const { call } = get()
      if (call?.scope === 'channel') {
        core.channelLeftAt.set(call.id, Date.now())
        signal('channel:call:leave', { channelId: call.id })
      } else if (call) {
        core.lastLeft = { id: call.id, at: Date.now() }
        signal('call:end', { conversationId: call.id })
        set({ ongoing: afterLeaving(get().ongoing, call.id, call.isGroup, core.user?.id) })
      }
      core.teardown(notice)
    },
  }
  return core
}
