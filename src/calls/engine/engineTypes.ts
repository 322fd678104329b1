import type { CameraFacing } from '@/platform/camera/tavikVideoTypes'

/** The user's switches as a call begins: a muted microphone must never open, not even at first. */
export interface VoiceStart {
  muted: boolean
  deafened: boolean
  /** The phone has taken the sound away for now. */
  interrupted?: boolean
}

export interface EngineCallbacks {
  /** Levels from 0 to 1, those of the others by user id. `selfOpen`: the voice gate lets the user through. */
  onLevels?(self: number, peers: Record<string, number>, selfOpen?: boolean): void
  /** The phone took the sound away, or gave it back. */
  onInterruption?(active: boolean): void
  /** Nobody hears the user for now, or somebody does again. */
  onLine?(isAway: boolean, isNew?: boolean): void
  /**
   * Who else is in the call and not heard here, since their own line is away. Told again and again. `isNew`, here
   * and above: has never been heard yet.
   */
  onMissing?(userIds: number[], isNew?: (userId: number) => boolean): void
  /** The sound is lost. */
  onError?(message: string): void
}

export interface EngineStats {
  codec: string | null
  sent: number
  /** Numbered but not sent: the connection was away or behind. */
  txDropped: number
  received: number
  recovered: number
  rttMs: number | null
  /** Held back by the voice gate. */
  gated?: number
  sbMuted?: number
  sbReceived?: number
  via?: string
  /** The LiveKit server, the service's choice of it, and how many voices come from there. */
  node?: string
  g?: number
  subs?: number
}

/** What carries the voices of a call. The engine switch holds one at a time and moves a call between them. */
export interface VoiceEngine {
  readonly stats: EngineStats
  stop(options?: { keepSession?: boolean }): void | Promise<void>
  setMuted(muted: boolean): void
  setDeafened(deafened: boolean): void
  /** Gives the state that the phone reports; null when it does not tell. */
  setSpeaker(on: boolean): Promise<boolean | null>
  /** In percent. */
  setPeerVolume(userId: number, percent: number): void
  setSoundboardMuted(userId: number, muted: boolean): void
  /** The connection to the service has come back. */
  rejoinRoom(): void
  forgetPeer(userId: number): void
  /** Whose voices have sounded by now. */
  heard(): Promise<number[]>
  /** Another engine holds the call. This one still carries voices, but no longer speaks for the call. */
  retire(): void
  /** This person is heard by another engine from now on. */
  yieldPeer(userId: number): void
}

/** An engine that carries cameras and shared screens too. */
export interface PictureEngine {
  /** The aspect is the camera's own, whichever way the phone is held. */
  setCamera(on: boolean, facing: CameraFacing): Promise<{ facing: CameraFacing; aspect: number }>
  /** Gives the camera in use afterwards. */
  flipCamera(): Promise<CameraFacing>
  pauseCamera(paused: boolean): Promise<void>
  setScreenShare(on: boolean): Promise<void>
  /** Hears it when the phone ends the shared screen by itself. */
  onShareEnded: (() => void) | null
  /** Hears it when the camera was taken away; it is off then. */
  onCameraLost: (() => void) | null
}

export interface LkCallbacks extends EngineCallbacks {
  /** LiveKit does not serve; the call goes back to the relay. */
  onFailed?(why: string): void
  /** The server has ended the user's place; another can be had. */
  onSeatGone?(): void
}

export interface LkVoiceEngine extends VoiceEngine {
  readonly pictures: PictureEngine
  readonly isOver: boolean
  /** Resolves once the user is in the room and can be heard. */
  start(): Promise<void>
  /** The call is here from now on. */
  takeOver(): void
}
