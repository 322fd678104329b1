import { loudness } from './loudness'
import { PlayoutClock } from './playoutClock'
import { FRAME_US, MOST_WAITING, SOUND } from './soundProfile'

/** Below it a frame can go without being missed. */
const QUIET = 0.003

/** One voice, or one soundboard: from packets to the loudspeaker. */
export class PeerSound {
  private readonly gain: GainNode
  private readonly clock = new PlayoutClock()
  private decoder: AudioDecoder | null = null
  private at = 0
  private loudest = 0

  constructor(
    private readonly context: AudioContext,
    output: AudioNode,
    volume: number,
  ) {
    this.gain = context.createGain()
    this.gain.gain.value = volume
    this.gain.connect(output)
  }

  set volume(volume: number) {
    this.gain.gain.setTargetAtTime(volume, this.context.currentTime, 0.01)
  }

  /** The loudest frame since the last time this was asked. */
  takeLevel(): number {
    const level = this.loudest
    this.loudest = 0
    return level
  }

  pushOpus(packet: Uint8Array): void {
    const decoder = this.openDecoder()
    if (decoder.decodeQueueSize >= MOST_WAITING) return
    this.at += FRAME_US
    const chunk = { type: 'key', timestamp: this.at, data: packet } as const
    decoder.decode(new EncodedAudioChunk(chunk))
  }

  pushPcm(bytes: Uint8Array): void {
    // It comes from another person's device, and a long one could not be stopped.
    if (bytes.length !== 2 * SOUND.frameSamples) return
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
    this.play(
      Float32Array.from(
        { length: SOUND.frameSamples },
        (_, index) => view.getInt16(index * 2, true) / 32_768,
      ),
    )
  }

  close(): void {
    if (this.decoder?.state === 'configured') this.decoder.close()
    this.decoder = null
    this.gain.disconnect()
  }

  private openDecoder(): AudioDecoder {
    if (this.decoder?.state === 'configured') return this.decoder
    const decoder = new AudioDecoder({
      output: (sound) => {
        const samples = new Float32Array(sound.numberOfFrames)
        sound.copyTo(samples, { planeIndex: 0, format: 'f32-planar' })
        sound.close()
        if (decoder === this.decoder) this.play(samples)
      },
      // A packet that is none closes the decoder; the next packet opens another.
      error: () => {},
    })
    decoder.configure({ codec: 'opus', sampleRate: SOUND.sampleRate, numberOfChannels: SOUND.channels })
    this.decoder = decoder
    return decoder
  }

  private play(samples: Float32Array<ArrayBuffer>): void {
    const level = loudness(samples)
    this.loudest = Math.max(this.loudest, level)
    const { currentTime } = this.context
    // The loudspeaker still opens: what waited for it would put off all that follows.
    if (!currentTime) return
    const playout = this.clock.place(currentTime, level < QUIET, samples.length / SOUND.sampleRate)
    if (!playout) return
    const buffer = this.context.createBuffer(1, samples.length, SOUND.sampleRate)
    buffer.copyToChannel(samples, 0)
    const source = this.context.createBufferSource()
    source.buffer = buffer
    source.playbackRate.value = playout.rate
    source.connect(this.gain)
    source.start(playout.at)
  }
}
