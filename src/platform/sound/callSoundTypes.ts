export interface VoiceFrame {
  data: Uint8Array
  /** When it was heard, on the sound's own clock. */
  ts: number
  codec: 'opus' | 'pcm-i16'
  /** false while the voice gate is shut. */
  voiced?: boolean
  /** The gate shuts behind this one. */
  last?: boolean
}

export interface RouteAnswer {
  speaker: boolean
  /** speaker, earpiece, bluetooth, wired or usb. */
  device?: string
  /** A later change has overtaken this one. */
  superseded?: boolean
}

export interface SoundEvents {
  /** 20 ms of the user's own sound. */
  onFrame: VoiceFrame
  /** Linear levels, 1 at full scale; those of the others by user id. */
  onLevels: { self: number; peers: Record<string, number>; selfOpen?: boolean }
  /** About once a second, in the background too. */
  onTick: { t?: number }
  onHangupRequested: object
  /** The phone took the sound away, or gave it back. */
  onInterruption: { active: boolean }
  /** The sound of the call is lost. */
  onError: { message: string }
  onRoute: { speaker: boolean; device?: string; headset?: boolean }
}

interface CallSoundStart {
  speaker: boolean
  /** false when another engine holds the microphone. */
  capture: boolean
}

/** The sound of the running call. What is set stays set for the next one. */
export interface CallSound {
  start(options: CallSoundStart): Promise<{ codec: string; speaker: boolean }>
  stop(): Promise<void>
  /** Opens or closes the microphone of a running call. */
  setCapture(on: boolean): Promise<void>
  setMuted(on: boolean): void
  setDeafened(on: boolean): void
  setSpeaker(on: boolean): Promise<RouteAnswer>
  setRoute(kind: string): Promise<RouteAnswer>
  callRoutes(): Promise<{ routes: { kind: string; name?: string }[]; current?: string }>
  pushOpus(peerId: number, packet: Uint8Array): void
  pushPcm(peerId: number, samples: Uint8Array): void
  removePeer(userId: number): void
  /** `fresh`: the first frame of a new sound. */
  pushSoundboard(peerId: number, packet: Uint8Array, fresh: boolean): void
  removeSoundboard(userId: number): void
  /** From 0 to 2. */
  setPeerVolume(userId: number, gain: number): void
  /** Whether silence is held back. */
  setVadGate(on: boolean): void
  setVadThreshold(db: number): void
  setProcessing(echoCancellation: boolean, noiseSuppression: boolean, autoGain: boolean): void
  setTypingGuard(active: boolean): void
  noteKeystroke(): void
  /** While a call rings its sound gets ready. */
  setRinging(on: boolean): void
}
