import { getPrefs } from '@/core/prefs'
import { startsOnSpeaker } from '@/core/prefsRules'
import { getSocket } from '@/core/service/socket'
import { t } from '@/i18n/text'
import { openLiveKit } from '@/platform/calls/livekit'
import { foreground } from '@/platform/device/foreground'
import { showOngoingCall } from '@/platform/notices/callNotices'
import { onSound } from '@/platform/sound/soundEvents'
import type { CallCore } from './callCore'
import { setCallPrefsListener } from './callPrefs'
import type { Call } from './callState'
import { CallEngine } from './engine/callEngine'
import { EngineSwitch, type SwitchCallbacks } from './engine/engineSwitch'
import { LkEngine } from './livekit/lkEngine'
import { lkFlag } from './livekit/lkFlag'
import { readRoute } from './routeRules'
import { newSeat } from './seat'
import { typingGuard } from './typingGuard'

/** Above it a voice counts as speaking. */
export const SPEAKING_LEVEL = 0.02
const MAX_RESTARTS = 1

const messageOf = (error: unknown): string => (error instanceof Error && error.message) || String(error)

/** Starts the sound of the current call, and once more when it is lost. */
export function createMedia(core: CallCore, engineMoved: () => void) {
  const { get, set, leave } = core

  const onLevels: SwitchCallbacks['onLevels'] = (self, levels, selfOpen) => {
    const isOpen = selfOpen ?? self > SPEAKING_LEVEL
    set({ selfLevel: selfOpen === false ? 0 : self, selfSpeaking: !get().muted && isOpen, levels })
  }

  /** The service doesn't see whether a voice comes through. */
  function setAway(userIds: readonly number[], isNew: (userId: number) => boolean = () => false): void {
    const before = core.away
    const away = new Map(userIds.map((id) => [id, isNew(id) ? 'connecting' : 'reconnecting'] as const))
    if ([...away].join() === [...before].join()) return
    core.away = away
    const participants = get().participants.map((person) => {
      const state = away.get(person.userId)
      if (state === before.get(person.userId)) return person
      return { ...person, state: state ?? ('connected' as const) }
    })
    set({ participants })
  }

  /** Bots sit in voice channels without a line of their own. */
  const othersOf = ({ scope }: Call): number[] =>
    get()
      .participants.filter(
        ({ userId, ping }) => userId !== core.user?.id && (scope === 'conv' || typeof ping === 'number'),
      )
      .map(({ userId }) => userId)

  function takeLoss(call: Call, message: string): void {
    console.warn(`[call] audio lost: ${message}`)
    if (core.restarts >= MAX_RESTARTS || !foreground.isActive()) {
      leave(t('call.audioLost'))
      return
    }
    core.restarts += 1
    const lost = core.engine
    // The engine that reports it has not finished yet.
    queueMicrotask(() => {
      if (core.engine === lost && core.isCurrent(call.scope, call.id)) void startMedia(call, true)
    })
  }

  function followSound(engine: EngineSwitch): void {
    const isOurs = () => core.engine === engine
    core.routeEvents?.remove()
    core.routeEvents = onSound('onRoute', ({ speaker, device, headset }) => {
      if (isOurs())
        set({ speaker: Boolean(speaker), audioRoute: readRoute(device), headsetThere: headset === true })
    })
    setCallPrefsListener({
      volume: (userId, percent) => isOurs() && engine.setPeerVolume(userId, percent),
      soundboard: (userId, muted) => isOurs() && engine.setSoundboardMuted(userId, muted),
    })
  }

  async function startMedia(call: Call, restart = false): Promise<void> {
    const socket = getSocket()
    const { user } = core
    if (!socket || !user) return
    const hadPictures = core.engine?.kind === 'lk'
    core.engine?.stop()
    const seat = (core.seat ??= newSeat())
    let started = false
    let startError: string | null = null

    const callbacks: SwitchCallbacks = {
      onLevels,
      onInterruption: (interrupted) => set({ interrupted }),
      onLine: (isAway, isNew = false) => setAway(isAway ? [user.id] : [], () => isNew),
      onMissing: setAway,
      onKind() {
        if (core.engine !== engine) return
        // The engine that lost its line is gone; the next one tells of its own.
        if (getSocket()?.connected) setAway([])
        engineMoved()
      },
      onError(message) {
        if (core.engine !== engine) return
        if (started) takeLoss(call, message)
        else startError = message
      },
    }
    const { muted, deafened } = get()
    const { scope, id } = call
    const place = { socket, scope, id, seat }
    const engine: EngineSwitch = new EngineSwitch(
      place,
      callbacks,
      {
        lkFlag,
        makeRelay: (hooks, start) =>
          new CallEngine(socket, scope, id, user.id, hooks, { seat, lk: lkFlag, start }),
        makeLk: ({ node, g, path, token }, hooks, start) =>
          new LkEngine({ ...place, node, g }, hooks, {
            myId: user.id,
            path,
            token,
            start,
            others: () => othersOf(call),
            load: openLiveKit,
          }),
      },
      { muted, deafened },
    )
    core.engine = engine
    setAway([])
    followSound(engine)
    typingGuard.callStarted()
    if (!restart) set({ speaker: startsOnSpeaker(call, getPrefs()) })

    const { speaker } = get()
    void showOngoingCall({
      title: call.title,
      text: t('call.notificationText'),
      hangupLabel: t('call.hangup'),
      channelName: t('call.channelName'),
    })
    try {
      const answer = await engine.start(speaker)
      if (core.engine !== engine) return
      if (startError !== null) {
        console.warn(`[call] audio failed while starting: ${startError}`)
        throw new Error(t('call.audioLost'))
      }
      started = true
      // A start on the relay tells of no move, yet camera and shared screen have ended with the room.
      if (hadPictures && engine.kind === 'relay') engineMoved()
      if (answer.speaker !== null && get().speaker === speaker) set({ speaker: answer.speaker })
    } catch (error) {
      if (core.engine !== engine) return
      leave(restart ? t('call.audioLost') : t('call.failed', { msg: messageOf(error) }))
      return
    }
    // The engine has them already; this tells the service.
    if (get().muted) engine.setMuted(true)
    if (get().deafened) engine.setDeafened(true)
  }

  return { startMedia }
}
