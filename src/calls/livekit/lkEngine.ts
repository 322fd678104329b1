import { SERVER_URL } from '@/core/service/serviceAddress'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { callSound } from '@/platform/sound/callSound'
import type { SoundEvents } from '@/platform/sound/callSoundTypes'
import { onSound } from '@/platform/sound/soundEvents'
import { runDueTimers } from '../engine/clockTimers'
import type { EngineStats, LkCallbacks, LkVoiceEngine, VoiceStart } from '../engine/engineTypes'
import { setSoundSpeaker } from '../engine/nativeSound'
import { markLkGood, markLkPoor } from './lkFlag'
import { LkLevels } from './lkLevels'
import { LkMicrophone } from './lkMicrophone'
import { type LkPlace, LkReports } from './lkReports'
import { LkRoom } from './lkRoom'
import { LK_CONNECT_MS, LK_GOOD_MS, LK_LOST_MS, lkUrl } from './lkRules'
import { LkVideo } from './lkVideo'
import { LkVoices } from './lkVoices'

/** A room is entered so long before its deadline as a rule. */
const LATE_MS = LK_CONNECT_MS - 1000

type Failure = 'lk-load' | 'lk-connect' | 'lk-lost'

interface LkOptions {
  myId: number
  /** The room on the service's own address, and the right to enter it. */
  path: string
  token: string
  start: VoiceStart
  /** Who should be in the room beside the user. */
  others: () => number[]
  load: () => Promise<LiveKitClient>
}

/** Carries a call through a LiveKit server. It sets no timers: the ticks of the call's sound drive it. */
export class LkEngine implements LkVoiceEngine {
  readonly pictures: LkVideo
  private readonly microphone: LkMicrophone
  private readonly voices: LkVoices
  private readonly room: LkRoom
  private readonly reports: LkReports
  private readonly levels: LkLevels
  private readonly voice: VoiceStart
  private entering: Promise<void> = Promise.resolve()
  private refuse: (error: Error) => void = () => {}
  private ended = false
  private retired = false
  // Epoch ms; 0 for none.
  private connectedAt = 0
  private connectDeadline = 0
  private lostDeadline = 0
  /** What was last told of the line. */
  private isAway = false
  /** Of whom nothing came at the last tick. */
  private missing: number[] = []
  private readonly unlisten: (() => void)[] = []

  constructor(
    private readonly place: LkPlace,
    private readonly callbacks: LkCallbacks,
    private readonly options: LkOptions,
  ) {
    const { myId, start } = options
    this.voice = { ...start }
    this.microphone = new LkMicrophone(start.muted, start.interrupted ?? false, () =>
      callbacks.onError?.('microphone ended'),
    )
    this.voices = new LkVoices(start.deafened, start.interrupted ?? false)
    this.pictures = new LkVideo(myId, () => this.entering)
    this.reports = new LkReports(place, this.microphone, this.voices)
    this.levels = new LkLevels(myId, callbacks.onLevels)
    this.levels.muted = start.muted
    this.room = new LkRoom(
      { microphone: this.microphone, voices: this.voices, video: this.pictures },
      {
        onLost: () => {
          this.lostDeadline ||= Date.now() + LK_LOST_MS
          this.tellLine(true)
        },
        onBack: () => {
          this.lostDeadline = 0
          this.tellLine(false)
        },
        onGone: (byServer) => this.onGone(byServer),
        onSpeakers: (speakers) => this.levels.takeSpeakers(speakers),
      },
    )
  }

  get isOver(): boolean {
    return this.ended
  }

  get stats(): EngineStats {
    const { node, g } = this.place
    const relayed = { codec: null, sent: 0, txDropped: 0, received: 0, recovered: 0 }
    return { ...relayed, rttMs: this.reports.rttMs, via: 'lk', node, g, subs: this.voices.count }
  }

  /** Resolves once the user is in the room and can be heard. */
  start(): Promise<void> {
    this.hear('onTick', ({ t }) => this.tick(t))
    this.connectDeadline = Date.now() + LK_CONNECT_MS
    this.entering = new Promise((resolve, reject) => {
      this.refuse = reject
      void this.enter().then(resolve)
    })
    this.entering.catch(() => {})
    return this.entering
  }

  /** The call is here now: its store hears of the phone's sound through this engine. */
  takeOver(): void {
    const { callbacks, levels } = this
    this.hear('onLevels', ({ self, selfOpen }) => levels.takeOwn(self, selfOpen === true))
    this.hear('onError', ({ message }) => callbacks.onError?.(String(message ?? 'error')))
    this.hear('onInterruption', ({ active }) => {
      this.microphone.setHeld(active)
      this.voices.setHeld(active)
      callbacks.onInterruption?.(active)
    })
    this.reportSelfState()
  }

  stop(): void {
    if (this.ended) return
    if (this.connectedAt && Date.now() - this.connectedAt >= LK_GOOD_MS) markLkGood()
    this.end('stopped')
  }

  tick(now = Date.now()): void {
    runDueTimers(now)
    if (this.ended) return
    if (this.connectDeadline && now >= this.connectDeadline) return this.fail('lk-connect')
    // Nobody hears the user before the room is entered, whatever the service says.
    if (this.connectDeadline && now >= this.connectDeadline - LATE_MS) this.tellLine(true)
    if (this.lostDeadline && now >= this.lostDeadline) return this.fail('lk-lost')
    if (this.room.isConnected) this.tellMissing()
    if (!this.retired) this.reports.tick(now, this.room.isConnected)
  }

  setMuted(muted: boolean): void {
    this.voice.muted = muted
    this.levels.muted = muted
    callSound.setMuted(muted)
    this.microphone.setMuted(muted)
    this.reportSelfState()
  }

  setDeafened(deafened: boolean): void {
    this.voice.deafened = deafened
    this.voices.setDeafened(deafened)
    this.room.reconcileAll()
    this.reportSelfState()
  }

  // Both are read from the call preferences.
  setPeerVolume(): void {
    this.room.reconcileAll()
  }
  setSoundboardMuted(): void {
    this.room.reconcileAll()
  }

  async setSpeaker(on: boolean): Promise<boolean | null> {
    return setSoundSpeaker(on)
  }

  rejoinRoom(): void {
    this.reportSelfState()
  }

  forgetPeer(userId: number): void {
    this.levels.forget(userId)
  }

  heard(): Promise<number[]> {
    return this.voices.heard()
  }

  retire(): void {
    this.retired = true
  }

  yieldPeer(userId: number): void {
    this.voices.yieldPeer(userId)
  }

  private async enter(): Promise<void> {
    const { path, token, load } = this.options
    this.options.token = ''
    try {
      const client = await load()
      if (this.ended) return
      this.room.open(client)
    } catch {
      return this.fail('lk-load')
    }
    try {
      await this.room.enter(lkUrl(SERVER_URL, path), token)
    } catch {
      return this.fail('lk-connect')
    }
    if (this.ended) return
    this.connectedAt = Date.now()
    this.connectDeadline = 0
    this.tellLine(false)
  }

  private tellLine(isAway: boolean): void {
    if (isAway === this.isAway) return
    this.isAway = isAway
    this.callbacks.onLine?.(isAway, !this.connectedAt)
  }

  /** People come and go: a moment says nothing yet. */
  private tellMissing(): void {
    const missing = this.room.missing(this.options.others())
    this.callbacks.onMissing?.(
      missing.filter((userId) => this.missing.includes(userId)),
      (userId) => !this.room.hasMet(userId),
    )
    this.missing = missing
  }

  private onGone(byServer: boolean): void {
    if (!byServer) return this.fail(this.connectDeadline ? 'lk-connect' : 'lk-lost')
    // The user's place can be had anew: LiveKit itself is sound.
    this.end('seat-gone')
    this.callbacks.onSeatGone?.()
  }

  private fail(why: Failure): void {
    if (this.ended) return
    // A room that the call has left may close as it likes.
    if (!this.retired) this.blame(why)
    this.end(why)
    this.callbacks.onFailed?.(why)
  }

  /** The service hears of it, and LiveKit rests for a while. */
  private blame(why: Failure): void {
    const { socket, scope, id, node, g, seat } = this.place
    if (socket.connected) socket.emit('voice:unreachable', { scope, id, node, g, why, seat })
    const now = Date.now()
    markLkPoor(now, this.connectedAt ? now - this.connectedAt : 0)
  }

  private end(why: string): void {
    this.ended = true
    for (const undo of this.unlisten.splice(0)) undo()
    this.room.leave()
    this.refuse(new Error(why))
  }

  private hear<Event extends keyof SoundEvents>(
    event: Event,
    listener: (payload: SoundEvents[Event]) => void,
  ): void {
    const subscription = onSound(event, listener)
    this.unlisten.push(() => subscription.remove())
  }

  private reportSelfState(): void {
    const { socket, scope, id } = this.place
    const { muted, deafened } = this.voice
    socket.emit('call:selfState', { scope, id, muted, deafened })
  }
}
