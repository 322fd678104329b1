import type { CallEngine } from './callEngine'
import type {
  EngineCallbacks,
  EngineStats,
  LkCallbacks,
  LkVoiceEngine,
  PictureEngine,
  VoiceEngine,
  VoiceStart,
} from './engineTypes'
import { HandOver } from './handOver'
import { setSoundCapture, startSound, stopSound } from './nativeSound'
import { type ChoicePlace, type LkAnswer, NodeChoice } from './nodeChoice'

type EngineKind = 'relay' | 'lk'

export interface SwitchCallbacks extends EngineCallbacks {
  /** The call has moved to another engine. */
  onKind?(kind: EngineKind): void
}

interface EngineMakers {
  makeRelay(callbacks: EngineCallbacks, start: VoiceStart): CallEngine
  makeLk(answer: LkAnswer, callbacks: LkCallbacks, start: VoiceStart): LkVoiceEngine
  /** 1 when LiveKit may be used now. */
  lkFlag(): 0 | 1
}

const NO_STATS: EngineStats = { codec: null, sent: 0, txDropped: 0, received: 0, recovered: 0, rttMs: null }

/**
 * The sound of one call, whichever engine carries it. The call store sees the engines only through this. A
 * call moves while people speak: the last engine stays until everybody is heard by the next one.
 */
export class EngineSwitch {
  private engine: VoiceEngine | null = null
  private room: LkVoiceEngine | null = null
  /** Enters its room while the relay still holds the call. */
  private entering: LkVoiceEngine | null = null
  private readonly handOver = new HandOver(
    () => this.engine,
    () => {
      // LiveKit has a microphone of its own.
      if (this.kind === 'lk' && !this.stopped) void setSoundCapture(false)
    },
  )
  private stopped = false
  private soundRuns = false
  private codec: string | null = null
  /** Moves come one after the other. */
  private chain: Promise<unknown> = Promise.resolve()
  private readonly choice: NodeChoice

  constructor(
    place: ChoicePlace,
    private readonly callbacks: SwitchCallbacks,
    private readonly makers: EngineMakers,
    private readonly voice: VoiceStart,
  ) {
    this.choice = new NodeChoice(place, (answer) => this.follow(answer))
  }

  /** null before the first engine. */
  get kind(): EngineKind | null {
    return this.room ? 'lk' : this.engine && 'relay'
  }

  /** Cameras and shared screens; null while the relay holds the call. */
  get lk(): PictureEngine | null {
    return this.room?.isOver === false ? this.room.pictures : null
  }

  get stats(): EngineStats {
    return { via: 'sio', ...(this.engine?.stats ?? NO_STATS) }
  }

  start(speaker: boolean): Promise<{ speaker: boolean | null }> {
    return this.queue(async () => {
      const answer = this.makers.lkFlag() ? await this.choice.first() : null
      if (this.stopped) return { speaker: null }
      this.soundRuns = true
      if (!answer) {
        const relay = this.holdRelay()
        const started = await relay.start(speaker)
        this.codec = relay.stats.codec
        return started
      }
      const room = this.holdRoom(this.makeRoom(answer))
      // A camera may have been quicker.
      this.callbacks.onKind?.('lk')
      const { codec, speaker: plays } = await startSound(speaker, false)
      this.codec = codec
      if (!this.stopped) void room.start().catch(() => {})
      return { speaker: this.stopped ? null : plays }
    })
  }

  stop(): void {
    if (this.stopped) return
    this.stopped = true
    this.choice.stop()
    this.handOver.end()
    for (const engine of this.engines()) void engine.stop({ keepSession: true })
    if (this.soundRuns) void stopSound()
  }

  setMuted(muted: boolean): void {
    this.voice.muted = muted
    for (const engine of this.engines()) engine.setMuted(muted)
  }

  setDeafened(deafened: boolean): void {
    this.voice.deafened = deafened
    for (const engine of this.engines()) engine.setDeafened(deafened)
  }

  setPeerVolume(userId: number, percent: number): void {
    for (const engine of this.engines()) engine.setPeerVolume(userId, percent)
  }

  setSoundboardMuted(userId: number, muted: boolean): void {
    for (const engine of this.engines()) engine.setSoundboardMuted(userId, muted)
  }

  async setSpeaker(on: boolean): Promise<boolean | null> {
    return this.engine && !this.stopped ? this.engine.setSpeaker(on) : null
  }

  rejoinRoom(): void {
    if (this.stopped) return
    for (const engine of this.engines()) engine.rejoinRoom()
    // The service may have chosen anew while the line was away.
    if (this.room || this.makers.lkFlag()) void this.choice.askAgain(!this.room?.isOver)
  }

  forgetPeer(userId: number): void {
    for (const engine of this.engines()) engine.forgetPeer(userId)
  }

  private engines(): VoiceEngine[] {
    return [this.entering, this.handOver.engine, this.engine].filter((engine) => engine !== null)
  }

  private queue<Result>(step: () => Promise<Result>): Promise<Result> {
    const run = this.chain.then(step)
    this.chain = run.catch(() => {})
    return run
  }

  private follow(answer: LkAnswer | null): void {
    const room = this.entering ?? this.room
    if (answer && room?.isOver === false && room.stats.node === answer.node && room.stats.g === answer.g)
      return
    this.entering?.stop()
    const move = () => (answer ? this.toRoom(answer) : this.toRelay())
    this.queue(async () => this.stopped || move()).catch(() => {})
  }

  private async toRoom(answer: LkAnswer): Promise<void> {
    this.handOver.end()
    if (this.kind === 'lk') {
      // The user can be in one room only.
      await this.engine?.stop()
      if (this.stopped) return
      void this.holdRoom(this.makeRoom(answer))
        .start()
        .catch(() => {})
    } else {
      const room = this.makeRoom(answer)
      this.entering = room
      try {
        await room.start()
      } finally {
        this.entering = null
      }
      if (this.stopped) return
      const last = this.engine
      this.holdRoom(room)
      if (last) this.handOver.begin(last)
    }
    this.callbacks.onKind?.('lk')
  }

  private async toRelay(): Promise<void> {
    const { room } = this
    if (!room) return
    const relay = this.holdRelay()
    // The relay may hold the microphone still from before.
    this.handOver.end()
    relay.takeOver(this.codec)
    this.handOver.begin(room)
    await setSoundCapture(true)
    if (this.stopped) return
    // The relay takes the camera over, and many phones open it once.
    void room.pictures.setCamera(false, 'front').catch(() => {})
    // The room is left a while later, and the user is told now that the screen is no longer shared.
    void room.pictures.setScreenShare(false).catch(() => {})
    relay.setMuted(this.voice.muted)
    relay.setDeafened(this.voice.deafened)
    this.callbacks.onKind?.('relay')
  }

  private holdRelay(): CallEngine {
    const relay: CallEngine = this.makers.makeRelay(
      this.heardFrom(() => relay),
      { ...this.voice },
    )
    this.engine = relay
    this.room = null
    return relay
  }

  private holdRoom(room: LkVoiceEngine): LkVoiceEngine {
    this.engine = room
    this.room = room
    room.takeOver()
    return room
  }

  /** What a room tells counts while it holds the call, or is about to. */
  private makeRoom(answer: LkAnswer): LkVoiceEngine {
    const isOurs = () => !this.stopped && (this.room === room || this.entering === room)
    const room: LkVoiceEngine = this.makers.makeLk(
      answer,
      {
        ...this.heardFrom(() => room),
        onFailed: () => isOurs() && this.follow(null),
        onSeatGone: () => isOurs() && void this.choice.askAgain(),
      },
      { ...this.voice },
    )
    return room
  }

  /** While two engines run, the call store hears one. */
  private heardFrom(engine: () => VoiceEngine): EngineCallbacks {
    const { callbacks } = this
    const isHeard = () => this.engine === engine()
    return {
      onLevels: (...levels) => isHeard() && callbacks.onLevels?.(...levels),
      onLine: (...line) => isHeard() && callbacks.onLine?.(...line),
      // Who is still on the way is heard by the last engine.
      onMissing: (userIds, isNew) =>
        isHeard() && callbacks.onMissing?.(this.handOver.engine ? [] : userIds, isNew),
      onError: (message) => isHeard() && callbacks.onError?.(message),
      onInterruption: (interrupted) => {
        if (!isHeard()) return
        this.voice.interrupted = interrupted
        callbacks.onInterruption?.(interrupted)
      },
    }
  }
}
