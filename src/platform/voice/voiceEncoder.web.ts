import type { VoiceFrame } from '@/platform/sound/callSoundTypes'
import { FRAME_US, MOST_WAITING, SOUND } from './soundProfile'

const SETTINGS: AudioEncoderConfig = {
  codec: 'opus',
  sampleRate: SOUND.sampleRate,
  numberOfChannels: SOUND.channels,
  bitrate: SOUND.opusBitrate,
  opus: {
    frameDuration: FRAME_US,
    complexity: SOUND.opusComplexity,
    packetlossperc: SOUND.opusFecPercent,
    useinbandfec: true,
    usedtx: SOUND.opusDtx,
  },
}

type Verdict = Pick<VoiceFrame, 'voiced' | 'last'>

/** Turns frames of 20 ms into packets, each with what the voice gate said of it. */
export class VoiceEncoder {
  private readonly verdicts = new Map<number, Verdict>()
  private readonly encoder: AudioEncoder
  private at = 0

  constructor(onFrame: (frame: VoiceFrame) => void, onError: (message: string) => void) {
    this.encoder = new AudioEncoder({
      output: (chunk) => {
        const data = new Uint8Array(chunk.byteLength)
        chunk.copyTo(data)
        onFrame({ data, ts: chunk.timestamp, codec: 'opus', ...this.verdicts.get(chunk.timestamp) })
        this.verdicts.delete(chunk.timestamp)
      },
      error: ({ message }) => onError(message),
    })
    this.encoder.configure(SETTINGS)
  }

  encode(samples: Float32Array<ArrayBuffer>, verdict: Verdict): void {
    if (this.encoder.state !== 'configured' || this.encoder.encodeQueueSize >= MOST_WAITING) return
    this.at += FRAME_US
    this.verdicts.set(this.at, verdict)
    const sound = new AudioData({
      format: 'f32-planar',
      sampleRate: SOUND.sampleRate,
      numberOfFrames: samples.length,
      numberOfChannels: SOUND.channels,
      timestamp: this.at,
      data: samples,
    })
    this.encoder.encode(sound)
    sound.close()
  }

  close(): void {
    if (this.encoder.state === 'configured') this.encoder.close()
  }
}
