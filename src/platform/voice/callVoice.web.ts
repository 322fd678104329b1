import type { SoundEvents } from '@/platform/sound/callSoundTypes'
import { loudness } from './loudness'
import { Microphone } from './microphone.web'
import { PeerSound } from './peerSound.web'
import { endFrames, openFrames } from './soundFrames.web'
import { SOUND } from './soundProfile'
import { SpeechGate } from './speechGate'
import { VoiceEncoder } from './voiceEncoder.web'

// In frames.
const LEVELS_EVERY = 5
const TICK_EVERY = 50

type VoiceEvent = 'onFrame' | 'onLevels' | 'onTick' | 'onInterruption' | 'onError'
export type TellVoice = <Event extends VoiceEvent>(event: Event, payload: SoundEvents[Event]) => void

interface Session {
  context: AudioContext
  /** Everybody's sound; silent while the user is deafened. */
  output: GainNode
  encoder: VoiceEncoder
  /** Takes the microphone's sound; null until it is loaded. */
  frames: AudioWorkletNode | null
  source: AudioNode | null
}

/**
 * The sound of a call: microphone to packets, packets to the loudspeaker. Plain browser code, since a phone
 * runs it in a hidden page.
 */
export class CallVoice {
  private session: Session | null = null
  private readonly microphone: Microphone
  private muted = false
  private deafened = false
  private gateOn = true
  private processing = { echoCancellation: true, noiseSuppression: true, autoGainControl: true }
  private readonly gate = new SpeechGate()
  private readonly voices = new Map<number, PeerSound>()
  private readonly soundboards = new Map<number, PeerSound>()
  private readonly volumes = new Map<number, number>()
  private count = 0
  private loudest = 0

  constructor(private readonly tell: TellVoice) {
    this.microphone = new Microphone(tell)
  }

  /** Where the call sounds now. */
  get context(): AudioContext | null {
    return this.session?.context ?? null
  }

  async start(capture: boolean): Promise<void> {
    await this.stop()
    const session = this.openSession()
    this.session = session
    const { context } = session
    // Both take a moment, and somebody waits.
    const [frames, stream] = await Promise.all([
      openFrames(context, (samples) => session === this.session && this.take(session, samples)),
      capture ? this.microphone.open(this.processing) : null,
    ])
    session.frames = frames
    if (stream) this.connect(session, stream)
  }

  async stop(): Promise<void> {
    this.microphone.close()
    for (const sound of [...this.voices.values(), ...this.soundboards.values()]) sound.close()
    this.voices.clear()
    this.soundboards.clear()
    const { session } = this
    this.session = null
    session?.encoder.close()
    session?.source?.disconnect()
    if (session?.frames) await endFrames(session.frames)
    await session?.context.close()
  }

  async setCapture(on: boolean): Promise<void> {
    if (!on) this.microphone.close()
    else if (!this.microphone.isOpen) await this.openMicrophone()
  }

  async setProcessing(echoCancellation: boolean, noiseSuppression: boolean, autoGainControl: boolean) {
    this.processing = { echoCancellation, noiseSuppression, autoGainControl }
    if (this.microphone.isOpen) await this.openMicrophone()
  }

  setMuted(on: boolean): void {
    this.muted = on
    this.microphone.setMuted(on)
    if (on) this.gate.shut()
  }

  setDeafened(on: boolean): void {
    this.deafened = on
    const { session } = this
    session?.output.gain.setTargetAtTime(on ? 0 : 1, session.context.currentTime, 0.005)
  }

  setVadGate(on: boolean): void {
    this.gateOn = on
  }

  setVadThreshold(db: number): void {
    this.gate.thresholdDb = db
  }

  setTypingGuard(active: boolean): void {
    this.gate.typing = active
  }

  noteKeystroke(): void {
    this.gate.noteKeystroke()
  }

  pushOpus(peerId: number, packet: Uint8Array): void {
    this.soundOf(this.voices, peerId)?.pushOpus(packet)
  }

  pushPcm(peerId: number, samples: Uint8Array): void {
    this.soundOf(this.voices, peerId)?.pushPcm(samples)
  }

  pushSoundboard(peerId: number, packet: Uint8Array, fresh: boolean): void {
    if (fresh) this.removeSoundboard(peerId)
    this.soundOf(this.soundboards, peerId)?.pushOpus(packet)
  }

  removePeer(userId: number): void {
    this.voices.get(userId)?.close()
    this.voices.delete(userId)
    this.removeSoundboard(userId)
  }

  removeSoundboard(userId: number): void {
    this.soundboards.get(userId)?.close()
    this.soundboards.delete(userId)
  }

  setPeerVolume(userId: number, gain: number): void {
    this.volumes.set(userId, gain)
    for (const sounds of [this.voices, this.soundboards]) {
      const sound = sounds.get(userId)
      if (sound) sound.volume = gain
    }
  }

  private soundOf(sounds: Map<number, PeerSound>, userId: number): PeerSound | null {
    const { session } = this
    if (!session) return null
    let sound = sounds.get(userId)
    if (!sound) {
      sound = new PeerSound(session.context, session.output, this.volumes.get(userId) ?? 1)
      sounds.set(userId, sound)
    }
    return sound
  }

  private openSession(): Session {
    const context = new AudioContext({ sampleRate: SOUND.sampleRate, latencyHint: 'interactive' })
    // Until the first touch it stays silent; the call itself begins with one.
    void context.resume()
    const output = context.createGain()
    output.gain.value = this.deafened ? 0 : 1
    output.connect(context.destination)
    const encoder = new VoiceEncoder(
      // One that was said before the microphone was closed may come after.
      (frame) => !this.muted && this.tell('onFrame', frame),
      (message) => this.tell('onError', { message }),
    )
    return { context, output, encoder, frames: null, source: null }
  }

  private connect(session: Session, stream: MediaStream): void {
    session.source?.disconnect()
    session.source = session.context.createMediaStreamSource(stream)
    if (session.frames) session.source.connect(session.frames)
  }

  /** During a call. Without a microphone the user would talk to nobody, so a failure is told. */
  private async openMicrophone(): Promise<void> {
    const { session } = this
    if (!session?.frames) return
    try {
      const stream = await this.microphone.open(this.processing)
      if (stream) this.connect(session, stream)
    } catch (error) {
      this.tell('onError', { message: String(error) })
    }
  }

  /** Every 20 ms, with the microphone closed too: levels and ticks go on. */
  private take({ encoder }: Session, samples: Float32Array<ArrayBuffer>): void {
    if (this.microphone.isOpen) {
      const level = loudness(samples)
      this.loudest = Math.max(this.loudest, level)
      if (!this.muted) {
        const verdict = this.gate.hear(level)
        encoder.encode(samples, this.gateOn ? verdict : { voiced: true })
      }
    }
    this.count += 1
    if (this.count % LEVELS_EVERY === 0) this.tellLevels()
    if (this.count % TICK_EVERY === 0) this.tell('onTick', { t: Date.now() })
  }

  private tellLevels(): void {
    const peers: Record<string, number> = {}
    for (const sounds of [this.voices, this.soundboards])
      for (const [userId, sound] of sounds) peers[userId] = Math.max(peers[userId] ?? 0, sound.takeLevel())
    const selfOpen = !this.muted && this.microphone.isOpen && this.gate.isOpen
    this.tell('onLevels', { self: this.loudest, peers, selfOpen })
    this.loudest = 0
  }
}
