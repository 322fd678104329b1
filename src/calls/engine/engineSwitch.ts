import type { CallEngine } from './callEngine'
import type {
  CallNote,
  EngineCallbacks,
  EngineStats,
  PictureEngine,
  VoiceEngine,
  VoiceStart,
} from './engineTypes'
import { stopSound } from './nativeSound'

export type EngineKind = 'relay' | 'lk'

export interface SwitchCallbacks extends EngineCallbacks {
  /** The call has moved to another engine. */
  onKind?(kind: EngineKind): void
}

export interface EngineMakers {
  makeRelay(callbacks: EngineCallbacks, start: VoiceStart): CallEngine
}

const NO_STATS: EngineStats = { codec: null, sent: 0, txDropped: 0, received: 0, recovered: 0, rttMs: null }

/** The sound of one call, whichever engine carries it. The call store sees the engines only through this. */
export class EngineSwitch {
  /** null before the first engine. */
  kind: EngineKind | null = null
  /** Carries the pictures too; null while the relay holds the call. */
  readonly lk: PictureEngine | null = null

  private engine: VoiceEngine | null = null
  private stopped = false

  constructor(
    private readonly callbacks: SwitchCallbacks,
    private readonly makers: EngineMakers,
    private readonly voice: VoiceStart,
  ) {}

  get stats(): EngineStats {
    return { ...(this.engine?.stats ?? NO_STATS), via: 'sio' }
  }

  async start(note: CallNote, speaker: boolean): Promise<{ speaker: boolean | null }> {
    const relay = this.makers.makeRelay(this.callbacks, { ...this.voice })
    this.engine = relay
    this.kind = 'relay'
    return relay.start(note, speaker)
  }

  stop(): void {
    if (this.stopped) return
    this.stopped = true
    void this.engine?.stop({ keepSession: true })
    if (this.engine) void stopSound()
  }

  setMuted(muted: boolean): void {
    this.voice.muted = muted
    this.engine?.setMuted(muted)
  }

  setDeafened(deafened: boolean): void {
    this.voice.deafened = deafened
    this.engine?.setDeafened(deafened)
  }

  setPeerVolume(userId: number, percent: number): void {
    this.engine?.setPeerVolume(userId, percent)
  }

  setSoundboardMuted(userId: number, muted: boolean): void {
    this.engine?.setSoundboardMuted(userId, muted)
  }

  async setSpeaker(on: boolean): Promise<boolean | null> {
    return this.engine && !this.stopped ? this.engine.setSpeaker(on) : null
  }

  rejoinRoom(): void {
    if (!this.stopped) this.engine?.rejoinRoom()
  }

  forgetPeer(userId: number): void {
    this.engine?.forgetPeer(userId)
  }
}
