import type { LocalParticipant, LocalTrack } from 'livekit-client'
import { getPrefs } from '@/core/prefs'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { onDeviceLost } from './deviceLoss'

const MAX_BITRATE = 32_000

/** The user's voice in a LiveKit room. */
export class LkMicrophone {
  private track: LocalTrack | null = null
  private closed = false

  constructor(
    private muted: boolean,
    private held: boolean,
    private readonly onLost: () => void,
  ) {}

  async publish({ LK }: LiveKitClient, participant: LocalParticipant): Promise<void> {
    const { echoCancellation, noiseSuppression, autoGainControl } = getPrefs()
    const [track] = await participant.createTracks({
      audio: { echoCancellation, noiseSuppression, autoGainControl },
    })
    if (!track) throw new Error('no microphone')
    if (this.closed) {
      track.stop()
      return
    }
    this.track = track
    onDeviceLost(track, LK, () => this.lose())
    // A muted user must not be heard for a moment first.
    await this.applyMute()
    await participant.publishTrack(track, {
      source: LK.Track.Source.Microphone,
      name: 'mic',
      dtx: true,
      red: true,
      audioPreset: { maxBitrate: MAX_BITRATE },
    })
  }

  setMuted(muted: boolean): void {
    this.muted = muted
    void this.applyMute()
  }

  /** The phone needs its sound for something else. */
  setHeld(held: boolean): void {
    this.held = held
    void this.applyMute()
  }

  async stats(): Promise<RTCStatsReport | null> {
    return (await this.track?.getRTCStatsReport()) ?? null
  }

  close(): void {
    this.closed = true
    // Leaving the room stops only what is published by then.
    this.track?.stop()
  }

  private async applyMute(): Promise<void> {
    if (this.muted || this.held || this.closed) await this.track?.mute()
    // One that was taken away meanwhile is looked for only now.
    else await this.track?.unmute().catch(() => this.lose())
  }

  private lose(): void {
    if (!this.closed) this.onLost()
  }
}
