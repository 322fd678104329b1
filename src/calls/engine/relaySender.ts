import {
  AUDIO_EVENT,
  CALL_ID_KEY,
  joinBytes,
  RELAY,
  type RelayFrameMeta,
  type RelayScope,
} from './relayFormat'

export interface RelayPacket {
  event: (typeof AUDIO_EVENT)[RelayScope]
  meta: RelayFrameMeta
  payload: Uint8Array
  /** The frames before this one, once more. */
  red?: Uint8Array
}

/** Numbers the user's own frames, and sends those just before along with each, so that a lost one is heard. */
export class RelaySender {
  private seq = 0
  private wasSending = false
  /** Sent or not: the first word is often louder than its first sound. */
  private history: Uint8Array[] = []

  constructor(
    private readonly scope: RelayScope,
    private readonly callId: number,
  ) {}

  /** null for a frame without a voice: it takes its number, but is not sent. */
  opus(frame: Uint8Array, ts: number, voiced = true, last = false): RelayPacket | null {
    const meta = { ...this.header('opus'), ts }
    const payload = frame.slice()
    const depth = this.wasSending ? RELAY.redDistance : RELAY.redOnset
    const before = this.history.slice(-depth)
    this.wasSending = voiced && !last
    this.history = [...this.history, payload].slice(-RELAY.redOnset)
    if (!voiced) return null
    const event = AUDIO_EVENT[this.scope]
    if (!before.length) return { event, meta, payload }
    return {
      event,
      meta: { ...meta, red: before.map(({ length }) => length) },
      payload,
      red: joinBytes(before),
    }
  }

  pcm(samples: Uint8Array): RelayPacket {
    return { event: AUDIO_EVENT[this.scope], meta: this.header('pcm-i16'), payload: samples.slice() }
  }

  /** What was said before the microphone was closed is not sent after it opens. */
  resetHistory(): void {
    this.history = []
    this.wasSending = false
  }

  private header(codec: RelayFrameMeta['codec']): RelayFrameMeta {
    const seq = this.seq
    this.seq += 1
    return { [CALL_ID_KEY[this.scope]]: this.callId, codec, seq }
  }
}
