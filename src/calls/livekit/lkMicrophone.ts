import type { LocalParticipant, LocalTrack } from 'livekit-client'
import { getPrefs } from '@/core/prefs'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { withAudio } from '@/platform/calls/withAudio'

const GATE_RETRY_MS = 200
const MAX_BITRATE = 32_000

/**
 * The user's voice in a LiveKit room. Where the phone's own voice gate can be put before LiveKit's microphone
 * it also does the muting; else the track is muted.
 */
export class LkMicrophone {
  private track: LocalTrack | null = null
  private gateAttached = false
  private gateRetryAt = 0
  private closed = false

  constructor(
    private muted: boolean,
    private held: boolean,
  ) {}

  get hasGate(): boolean {
    return this.gateAttached
  }

  async publish({ LK }: LiveKitClient, participant: LocalParticipant): Promise<void> {
    const { echoCancellation, noiseSuppression, autoGainControl } = getPrefs()
    this.gateAttached = this.attachGate()
    const hasDenoise = this.gateAttached && withAudio((audio) => audio.denoiseAvailable?.()) === true
    const [track] = await participant.createTracks({
      audio: { echoCancellation, noiseSuppression: noiseSuppression && !hasDenoise, autoGainControl },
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
    if (!this.gateAttached) this.gateRetryAt = Date.now() + GATE_RETRY_MS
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

  tick(now: number): void {
    if (!this.gateRetryAt || now < this.gateRetryAt) return
    this.gateRetryAt = 0
    this.gateAttached ||= this.attachGate()
    void this.applyMute()
  }

  async stats(): Promise<RTCStatsReport | null> {
    return (await this.track?.getRTCStatsReport()) ?? null
  }

  close(): void {
    this.closed = true
    this.gateRetryAt = 0
    // Leaving the room stops only what is published by then.
    this.track?.stop()
    if (this.gateAttached) withAudio((audio) => audio.lkGateDetach?.())
    this.gateAttached = false
  }

  private readonly attachGate = () => withAudio((audio) => audio.lkGateAttach?.()) === true

  private async applyMute(): Promise<void> {
    const isSilent = !this.gateAttached && (this.muted || this.held)
    await (isSilent ? this.track?.mute() : this.track?.unmute())?.catch(() => {})
  }
}
