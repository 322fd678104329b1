import { type AppSocket, endIfSilent } from '@/core/service/socket'
import { callSound } from '@/platform/sound/callSound'
import type { VoiceFrame } from '@/platform/sound/callSoundTypes'
import { onSound } from '@/platform/sound/soundEvents'
import { isSoundboardMuted, storedVolumes } from '../callPrefs'
import { pushRtt, rttOf } from '../callRules'
import { driveSocketTimers, runDueTimers } from './clockTimers'
import type { EngineCallbacks, EngineStats, VoiceEngine, VoiceStart } from './engineTypes'
import { setSoundSpeaker, startSound, stopSound } from './nativeSound'
import { AUDIO_EVENT, type RelayScope, SB_SUFFIX, shouldDropUplink } from './relayFormat'
import { RelayReceiver, SoundboardReceiver } from './relayReceiver'
import { type RelayPacket, RelaySender } from './relaySender'
import { socketQueue } from './socketQueue'
import { getServerVadGate } from './vadGate'

const PING_INTERVAL_MS = 5000
const TICK_MS = 1000
/** In pings. The slowest line on which one can talk answers the first before the second. */
const LINE_AWAY = 2

interface RelayOptions {
  seat: string
  /** Whether LiveKit could be used now: the service hears it with every ping. */
  lk: () => 0 | 1
  start?: VoiceStart
}

/** Carries the voices of one call over the service's own connection. */
export class CallEngine implements VoiceEngine {
  readonly stats: EngineStats = { codec: null, sent: 0, txDropped: 0, received: 0, recovered: 0, rttMs: null }

  private readonly sender: RelaySender
  private readonly receiver: RelayReceiver
  private readonly soundboard: SoundboardReceiver
  private stopped = false
  private live = false
  private muted: boolean
  private deafened: boolean
  private lastPingAt = 0
  /** How many pings went out since anything came: a dead line ends the connection only much later. */
  private unanswered = 0
  /** What was last told of the line. */
  private isAway = false
  private rttSamples: number[] = []
  private retired = false
  private readonly sounded = new Set<number>()
  private readonly yielded = new Set<number>()
  private tickTimer: ReturnType<typeof setInterval> | undefined
  /** Undo what the engine listens to. */
  private readonly unlisten: (() => void)[] = []

  constructor(
    private readonly socket: AppSocket,
    private readonly scope: RelayScope,
    private readonly callId: number,
    myUserId: number,
    private readonly callbacks: EngineCallbacks,
    private readonly options: RelayOptions,
  ) {
    this.sender = new RelaySender(scope, callId)
    this.receiver = new RelayReceiver(scope, callId, myUserId)
    this.soundboard = new SoundboardReceiver(scope, callId, myUserId)
    this.muted = options.start?.muted ?? false
    this.deafened = options.start?.deafened ?? false
  }

  async start(speaker: boolean): Promise<{ speaker: boolean | null }> {
    this.listen()
    const started = await startSound(speaker)
    if (this.stopped) return { speaker: null }
    this.goLive(started.codec)
    return { speaker: started.speaker }
  }

  /** The sound runs already, with this codec: the call has moved here. */
  takeOver(codec: string | null): void {
    this.listen()
    this.goLive(codec)
  }

  stop({ keepSession = false } = {}): void {
    if (this.stopped) return
    this.stopped = true
    this.live = false
    clearInterval(this.tickTimer)
    for (const undo of this.unlisten.splice(0)) undo()
    if (this.scope === 'conv') this.socket.emit('call:leave-room', { conversationId: this.callId })
    if (!keepSession) void stopSound()
  }

  setMuted(muted: boolean): void {
    if (this.muted && !muted) this.sender.resetHistory()
    this.muted = muted
    callSound.setMuted(muted)
    this.reportSelfState()
  }

  setDeafened(deafened: boolean): void {
    this.deafened = deafened
    callSound.setDeafened(deafened)
    this.reportSelfState()
  }

  async setSpeaker(on: boolean): Promise<boolean | null> {
    return this.stopped ? null : setSoundSpeaker(on)
  }

  // The call preferences set volumes in the phone's sound themselves, and are asked at every soundboard frame.
  setPeerVolume(): void {}
  setSoundboardMuted(): void {}

  rejoinRoom(): void {
    if (this.scope === 'conv') this.socket.emit('call:join-room', { conversationId: this.callId })
    this.reportSelfState()
    this.ping()
  }

  private tick(now = Date.now()): void {
    if (this.stopped) return
    runDueTimers(now)
    this.tellLine()
    if (this.live && now - this.lastPingAt >= PING_INTERVAL_MS) this.ping()
  }

  forgetPeer(userId: number): void {
    this.receiver.forgetPeer(userId)
    this.soundboard.forgetPeer(userId)
    callSound.removePeer(userId)
  }

  async heard(): Promise<number[]> {
    return [...this.sounded]
  }

  retire(): void {
    this.retired = true
  }

  yieldPeer(userId: number): void {
    if (this.yielded.has(userId)) return
    this.yielded.add(userId)
    this.forgetPeer(userId)
  }

  private listen(): void {
    driveSocketTimers(this.socket)
    this.listenToSound()
    this.listenToSocket()
    callSound.setMuted(this.muted)
    callSound.setDeafened(this.deafened)
  }

  private goLive(codec: string | null): void {
    this.stats.codec = codec
    for (const [userId, percent] of storedVolumes()) callSound.setPeerVolume(userId, percent / 100)
    if (this.scope === 'conv') this.socket.emit('call:join-room', { conversationId: this.callId })
    this.live = true
    // The engine before may have told of a lost line that comes back only now.
    this.tellLine()
    this.ping()
    this.tickTimer = setInterval(() => this.tick(), TICK_MS)
  }

  private listenToSound(): void {
    const { callbacks } = this
    const subscriptions = [
      onSound('onFrame', (frame) => this.sendFrame(frame)),
      onSound('onLevels', ({ self, peers, selfOpen }) => {
        this.tick()
        for (const [userId, level] of Object.entries(peers)) if (level > 0) this.sounded.add(Number(userId))
        callbacks.onLevels?.(self, peers, selfOpen)
      }),
      onSound('onInterruption', ({ active }) => callbacks.onInterruption?.(active)),
      onSound('onError', ({ message }) => callbacks.onError?.(message)),
      onSound('onTick', () => this.tick()),
    ]
    this.unlisten.push(...subscriptions.map((subscription) => () => subscription.remove()))
  }

  private listenToSocket(): void {
    const event = AUDIO_EVENT[this.scope]
    this.hear(event, (...frame) => this.receive(...frame))
    this.hear(event + SB_SUFFIX, (...frame) => this.receiveSoundboard(...frame))
    this.hear('call:pong', (answer) => this.takePong(answer))
  }

  private hear(event: string, listener: (...args: unknown[]) => void): void {
    const socket = this.socket as unknown as Record<
      'on' | 'off',
      (name: string, hear: typeof listener) => void
    >
    const hear = (...args: unknown[]) => {
      this.unanswered = 0
      this.tellLine()
      listener(...args)
    }
    socket.on(event, hear)
    this.unlisten.push(() => socket.off(event, hear))
  }

  private tellLine(): void {
    const isAway = !this.socket.connected || this.unanswered >= LINE_AWAY
    if (isAway === this.isAway) return
    this.isAway = isAway
    this.callbacks.onLine?.(isAway)
  }

  private reportSelfState(): void {
    const { scope, callId: id, muted, deafened } = this
    if (scope !== 'meet') this.socket.emit('call:selfState', { scope, id, muted, deafened })
  }

  private ping(): void {
    const { scope, callId: id, options, stats } = this
    if (!this.socket.connected || scope === 'meet' || this.retired) return
    // Nobody is heard over a dead line, and the next one is there in a moment.
    if (endIfSilent(LINE_AWAY * PING_INTERVAL_MS)) return
    this.unanswered += 1
    this.lastPingAt = Date.now()
    const rtt = stats.rttMs === null ? {} : { rtt: stats.rttMs }
    const seat = { seat: options.seat, lk: options.lk() }
    this.socket.emit('call:ping', { scope, id, t: this.lastPingAt, ...rtt, ...seat, via: 'sio' })
  }

  private takePong(answer: unknown): void {
    const sentAt = (answer as { t?: unknown } | null)?.t
    if (typeof sentAt !== 'number') return
    this.rttSamples = pushRtt(this.rttSamples, Date.now() - sentAt)
    this.stats.rttMs = rttOf(this.rttSamples)
  }

  private sendFrame({ data, ts, codec, voiced, last }: VoiceFrame): void {
    if (this.stopped || this.muted) return
    const isOpus = codec === 'opus'
    const isVoiced = voiced !== false || (isOpus && getServerVadGate() === false)
    const packet = isOpus
      ? this.sender.opus(data, ts, isVoiced, last === true && isVoiced)
      : isVoiced
        ? this.sender.pcm(data)
        : null
    if (!packet) this.stats.gated = (this.stats.gated ?? 0) + 1
    else if (this.isBehind()) this.stats.txDropped += 1
    else this.emitPacket(packet)
  }

  /** What cannot go out at once is dropped, never kept for later. */
  private isBehind(): boolean {
    if (!this.socket.connected) return true
    const { bytes, packets } = socketQueue(this.socket)
    return shouldDropUplink(bytes, packets)
  }

  private emitPacket({ event, meta, payload, red }: RelayPacket): void {
    const emit = this.socket.emit.bind(this.socket) as (event: string, ...args: unknown[]) => void
    emit(event, meta, payload, ...(red ? [red] : []))
    this.stats.sent += 1
  }

  private receive(...frame: unknown[]): void {
    const batch = this.stopped ? null : this.receiver.accept(frame[0], frame[1], frame[2])
    if (!batch) return
    this.stats.received += 1
    this.stats.recovered += batch.recovered
    const { peerId, codec, frames } = batch
    if (this.yielded.has(peerId)) return
    for (const data of frames)
      if (codec === 'opus') callSound.pushOpus(peerId, data)
      else callSound.pushPcm(peerId, data)
  }

  private receiveSoundboard(...frame: unknown[]): void {
    if (this.stopped) return
    const senderId = (frame[0] as { senderId?: unknown } | null)?.senderId
    if (typeof senderId === 'number' && isSoundboardMuted(senderId)) {
      this.stats.sbMuted = (this.stats.sbMuted ?? 0) + 1
      return
    }
    const batch = this.soundboard.accept(frame[0], frame[1], frame[2])
    if (!batch || this.yielded.has(batch.peerId)) return
    this.stats.sbReceived = (this.stats.sbReceived ?? 0) + 1
    batch.frames.forEach((data, index) =>
      callSound.pushSoundboard(batch.peerId, data, batch.fresh && index === 0),
    )
  }
}
