import type { LocalParticipant, LocalTrack } from 'livekit-client'
import { getPrefs } from '@/core/prefs'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'

const MAX_BITRATE = 32_000

/** The user's voice in a LiveKit room. */
export class LkMicrophone {
  private track: LocalTrack | null = null
  private closed = false

  constructor(
    private muted: boolean,
    private held: boolean,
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

  /** Whether nobody should hear the user now. */
  get isSilent(): boolean {
    return this.muted || this.held || this.closed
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
    await (this.isSilent ? this.track?.mute() : this.track?.unmute())?.catch(() => {})
  }
}
