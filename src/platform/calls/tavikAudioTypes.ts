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
  speaker?: boolean
  /** speaker, earpiece, bluetooth, wired or usb. */
  device?: string
  /** A later change has overtaken this one. */
  superseded?: boolean
}

export interface TavikAudioEvents {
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
  /** A button on the notice of an incoming call; ended: the call rings no more. */
  onIncomingAction: { action: 'answer' | 'decline' | 'ended'; conversationId: number; account?: number }
  onPushToken: object
  onLaunchAction: object
}

export interface CallSoundStart {
  speaker: boolean
  notificationTitle: string
  notificationText: string
  hangupLabel: string
  notificationChannel?: string
  /** false when another engine holds the microphone. */
  capture?: boolean
}

/** What the phone shows of a call while the app is not in front. */
export interface IncomingCallNotice {
  conversationId: number
  title: string
  text: string
  video: boolean
  ring: boolean
  fullScreen: boolean
  answerLabel: string
  declineLabel: string
  channelName: string
  account?: number
}

export interface MessageNotification {
  conversationId: number
  messageId: string
  senderName: string
  /** '' when there is none; groupName and preview too. */
  senderAvatar: string
  groupName: string
  kind: string
  preview: string
  /** Epoch ms. */
  sentAt: number
  silent: boolean
  account: number
}

/** The app's own native audio module. Every operation may be missing. */
export interface TavikAudioModule {
  // The sound of a call
  start?(options: CallSoundStart): Promise<{ codec?: string; speaker?: boolean }>
  stop?(): Promise<void>
  /** Opens or closes the microphone of a running call. */
  setCapture?(on: boolean): Promise<void>
  setMuted?(on: boolean): void
  setDeafened?(on: boolean): void
  setSpeaker?(on: boolean): Promise<RouteAnswer>
  setRoute?(kind: string): Promise<RouteAnswer>
  callRoutes?(): Promise<{ routes: { kind: string; name?: string }[]; current?: string }>
  pushOpus?(peerId: number, packet: Uint8Array): void
  pushPcm?(peerId: number, samples: Uint8Array): void
  removePeer?(userId: number): void
  /** `fresh`: the first frame of a new sound. */
  pushSoundboard?(peerId: number, packet: Uint8Array, fresh: boolean): void
  removeSoundboard?(userId: number): void
  /** From 0 to 2. */
  setPeerVolume?(userId: number, gain: number): void
  /** Whether silence is held back. */
  setVadGate?(on: boolean): void
  setVadThreshold?(db: number): void
  setProcessing?(echoCancellation: boolean, noiseSuppression: boolean, autoGain: boolean): void
  setTypingGuard?(active: boolean): void
  noteKeystroke?(): void

  // A voice gate before the microphone of LiveKit
  /** true when LiveKit's microphone goes through it from now on; it then does the muting too. */
  lkGateAttach?(): boolean
  lkGateDetach?(): void
  /** Whether it removes noise. */
  denoiseAvailable?(): boolean

  // Ringing
  showIncomingCall?(notice: IncomingCallNotice): void
  cancelIncomingCall?(): void
  startRinging?(conversationId: number, account: number | null): void
  stopRinging?(): void
  /** `answered`: the call goes on, so the app may stay over the lock screen. */
  releaseLockScreen?(answered: boolean): void
  /** 0 when nothing rings. */
  noteRing?(conversationId: number, account: number | null): void

  // Short sounds
  playCue?(name: string): void
  /** true when that sound can be started at once. */
  logoSoundPrepare?(name: string): boolean
  /** Later true when the sound was played; one that would come more than lateMs late is not. */
  logoSoundStart?(lateMs: number): Promise<boolean>
  logoSoundStop?(): void
  setOwnPlayback?(playing: boolean): void

  /** The package that installed the app. */
  installSource?(): string | null

  // Push and notices
  /** The push functions work only where this one exists. */
  pushConfigure?(config: object): Promise<{ playServices: boolean; available: boolean }>
  pushGetToken?(): Promise<string>
  pushDeleteToken?(): Promise<void>
  pushSetRegistered?(userId: number): void
  /** JSON text of an id and a label for each held account. */
  pushSetAccounts?(accounts: string): void
  pushSetSession?(baseUrl: string | null, userId: number): void
  setLanguage?(lang: 'fa' | 'en'): void
  setNotifyPrefs?(
    callSounds: boolean,
    ringVibrate: boolean,
    messageSound: boolean,
    messageVibrate: boolean,
  ): void
  setRealtimeConnected?(connected: boolean): void
  showMessageNotification?(notice: MessageNotification): void
  cancelConversationNotification?(conversationId: number): void
  /** Gives each waiting launch value once. */
  takeLaunchAction?(): unknown
  areNotificationsEnabled?(): boolean | Promise<boolean>
  canUseFullScreenIntent?(): boolean
  miuiPopupsAllowed?(): boolean
  openMiuiPermissions?(): boolean
  openAutostartSettings?(): boolean

  addListener?<Event extends keyof TavikAudioEvents>(
    event: Event,
    listener: (payload: TavikAudioEvents[Event]) => void,
  ): { remove(): void }
}
