import { closeStream } from '@/platform/calls/closeStream.web'
import type { TellVoice } from './callVoice.web'

interface Processing {
  echoCancellation: boolean
  noiseSuppression: boolean
  autoGainControl: boolean
}

/** The user's microphone. */
export class Microphone {
  private stream: MediaStream | null = null
  /** Rises whenever it is opened or closed: what was asked for before comes too late. */
  private turn = 0
  private muted = false

  constructor(private readonly tell: TellVoice) {}

  get isOpen(): boolean {
    return this.stream !== null
  }

  /** A muted one is silent at its source: sound that waits behind a busy page must not go out after all. */
  setMuted(on: boolean): void {
    this.muted = on
    for (const track of this.stream?.getAudioTracks() ?? []) track.enabled = !on
  }

  /** null when it was closed meanwhile. */
  async open(processing: Processing): Promise<MediaStream | null> {
    this.close()
    const turn = this.turn
    const stream = await navigator.mediaDevices.getUserMedia({ audio: { ...processing, channelCount: 1 } })
    if (turn !== this.turn) {
      closeStream(stream)
      return null
    }
    this.stream = stream
    const isOurs = () => this.stream === stream
    for (const track of stream.getAudioTracks()) {
      track.enabled = !this.muted
      const tellHeld = () => isOurs() && this.tell('onInterruption', { active: track.muted })
      track.onmute = tellHeld
      track.onunmute = tellHeld
      track.onended = () => isOurs() && this.tell('onError', { message: 'microphone ended' })
      // The one before may have been taken away, and can no longer say that this one is not.
      tellHeld()
    }
    return stream
  }

  close(): void {
    this.turn += 1
    closeStream(this.stream)
    this.stream = null
  }
}
