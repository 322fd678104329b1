import type { TavikAudioEvents, VoiceFrame } from '../tavikAudioTypes'
import { loudness } from './loudness'
import { PeerSound } from './peerSound.web'
import { openFrames } from './soundFrames.web'
import { SpeechGate } from './speechGate'

const SAMPLE_RATE = 48_000
const FRAME_US = 20_000
const LEVELS_EVERY = 5
const TICK_EVERY = 50

const ENCODER: AudioEncoderConfig = {
  codec: 'opus',
  sampleRate: SAMPLE_RATE,
  numberOfChannels: 1,
  bitrate: 32_000,
  opus: { frameDuration: FRAME_US, complexity: 10, packetlossperc: 15, useinbandfec: true, usedtx: false },
}

type VoiceEvent = 'onFrame' | 'onLevels' | 'onTick' | 'onInterruption' | 'onError'
export type TellVoice = <Event extends VoiceEvent>(event: Event, payload: TavikAudioEvents[Event]) => void

interface Session {
  context: AudioContext
  /** Everybody's sound; silent while the user is deafened. */
  output: GainNode
  frames: AudioWorkletNode
  encoder: AudioEncoder
}

/**
 * The sound of a call: microphone to packets, packets to the loudspeaker. Plain browser code, since a phone
 * runs it in a hidden page.
 */
export class CallVoice {
  private session: Session | null = null
  /** Rises with every start and stop: what was begun before is void. */
  private run = 0
  private microphone: MediaStream | null = null
  private capturing = false
  private muted = false
  private deafened = false
  private gateOn = true
  private processing = { echoCancellation: true, noiseSuppression: true, autoGainControl: true }
  private readonly gate = new SpeechGate()
  private readonly voices = new Map<number, PeerSound>()
  private readonly soundboards = new Map<number, PeerSound>()
  private readonly volumes = new Map<number, number>()
  /** What the gate said of the frames that are being encoded. */
  private readonly verdicts = new Map<number, Pick<VoiceFrame, 'voiced' | 'last'>>()
  private at = 0
  private count = 0
  private loudest = 0

  constructor(private readonly tell: TellVoice) {}

  async start(capture: boolean): Promise<void> {
    await this.stop()
    const run = this.run
    const context = new AudioContext({ sampleRate: SAMPLE_RATE, latencyHint: 'interactive' })
    void context.resume()
    const output = context.createGain()
    output.gain.value = this.deafened ? 0 : 1
    output.connect(context.destination)
    const frames = await openFrames(context, (samples) => this.take(samples))
    if (run !== this.run) {
      void context.close()
      return
    }
    this.session = { context, output, frames, encoder: this.openEncoder() }
    if (capture) await this.openMicrophone()
  }

  async stop(): Promise<void> {
    this.run += 1
    this.closeMicrophone()
    for (const sound of [...this.voices.values(), ...this.soundboards.values()]) sound.close()
    this.voices.clear()
    this.soundboards.clear()
    this.verdicts.clear()
    const { session } = this
    this.session = null
    if (session?.encoder.state === 'configured') session.encoder.close()
    await session?.context.close()
  }

  /** On a device without a working microphone the call must not go on as if it had one. */
  async setCapture(on: boolean): Promise<void> {
    if (!on) this.closeMicrophone()
    else if (!this.capturing) await this.openMicrophone().catch((error) => this.tellLoss(error))
  }

  async setProcessing(echoCancellation: boolean, noiseSuppression: boolean, autoGainControl: boolean) {
    this.processing = { echoCancellation, noiseSuppression, autoGainControl }
    if (!this.capturing) return
    this.closeMicrophone()
    await this.openMicrophone().catch((error) => this.tellLoss(error))
  }

  setMuted(on: boolean): void {
    this.muted = on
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

  private tellLoss(error: unknown): void {
    this.tell('onError', { message: String(error) })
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

  private async openMicrophone(): Promise<void> {
    const { session } = this
    if (!session) return
    this.capturing = true
    const stream = await navigator.mediaDevices.getUserMedia({
      audio: { ...this.processing, channelCount: 1 },
    })
    if (session !== this.session || !this.capturing || this.microphone) {
      for (const track of stream.getTracks()) track.stop()
      return
    }
    this.microphone = stream
    session.context.createMediaStreamSource(stream).connect(session.frames)
    const isOurs = () => this.microphone === stream
    for (const track of stream.getAudioTracks()) {
      track.onmute = () => isOurs() && this.tell('onInterruption', { active: true })
      track.onunmute = () => isOurs() && this.tell('onInterruption', { active: false })
      track.onended = () => isOurs() && this.tell('onError', { message: 'microphone ended' })
    }
  }

  private closeMicrophone(): void {
    this.capturing = false
    const stream = this.microphone
    this.microphone = null
    for (const track of stream?.getTracks() ?? []) track.stop()
  }

  private openEncoder(): AudioEncoder {
    const encoder = new AudioEncoder({
      output: (chunk) => {
        const verdict = this.verdicts.get(chunk.timestamp)
        this.verdicts.delete(chunk.timestamp)
        if (this.muted || encoder !== this.session?.encoder) return
        const data = new Uint8Array(chunk.byteLength)
        chunk.copyTo(data)
        this.tell('onFrame', { data, ts: chunk.timestamp, codec: 'opus', ...verdict })
      },
      error: (error) => {
        if (encoder === this.session?.encoder) this.tell('onError', { message: error.message })
      },
    })
    encoder.configure(ENCODER)
    return encoder
  }

  /** Every 20 ms, with the microphone closed too: levels and ticks go on. */
  private take(samples: Float32Array<ArrayBuffer>): void {
    const { session } = this
    if (!session) return
    this.at += FRAME_US
    this.count += 1
    if (this.microphone) {
      const level = loudness(samples)
      this.loudest = Math.max(this.loudest, level)
      if (!this.muted) this.encode(session, samples, level)
    }
    if (this.count % LEVELS_EVERY === 0) this.tellLevels()
    if (this.count % TICK_EVERY === 0) this.tell('onTick', { t: Date.now() })
  }

  private encode({ encoder }: Session, samples: Float32Array<ArrayBuffer>, level: number): void {
    if (encoder.state !== 'configured') return
    const verdict = this.gate.hear(level)
    this.verdicts.set(this.at, this.gateOn ? verdict : { voiced: true })
    const sound = new AudioData({
      format: 'f32-planar',
      sampleRate: SAMPLE_RATE,
      numberOfFrames: samples.length,
      numberOfChannels: 1,
      timestamp: this.at,
      data: samples,
    })
    encoder.encode(sound)
    sound.close()
  }

  private tellLevels(): void {
    const peers: Record<string, number> = {}
    for (const sounds of [this.voices, this.soundboards])
      for (const [userId, sound] of sounds) peers[userId] = Math.max(peers[userId] ?? 0, sound.takeLevel())
    const selfOpen = !this.muted && this.microphone !== null && (this.gate.isOpen || !this.gateOn)
    this.tell('onLevels', { self: this.loudest, peers, selfOpen })
    this.loudest = 0
  }
}
