import type { RemoteAudioTrack, RemoteParticipant, RemoteTrack, RemoteTrackPublication } from 'livekit-client'
import { isStreamWatched } from '@/calls/video/videoFrames'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { isSoundboardMuted, volumeOf } from '../callPrefs'
import { VOLUME } from '../callPrefsRules'
import {
  audioKind,
  hasSounded,
  inboundTotals,
  type InboundTotals,
  type LkAudioKind,
  uidOf,
  wantAudio,
} from './lkRules'

interface Voice {
  track: RemoteTrack
  kind: LkAudioKind
  userId: number | null
  /** What the track was last given. */
  gain: number | null
}

const statsOf = (track: RemoteTrack) => track.getRTCStatsReport().catch(() => null)

/** The sound of the others in a LiveKit room: only what would be heard is fetched. */
export class LkVoices {
  private readonly voices = new Map<string, Voice>()
  private readonly yielded = new Set<number>()

  constructor(
    private deafened: boolean,
    private held: boolean,
  ) {}

  get count(): number {
    return this.voices.size
  }

  setDeafened(deafened: boolean): void {
    this.deafened = deafened
  }

  setHeld(held: boolean): void {
    this.held = held
    this.applyVolumes()
  }

  reconcile(publication: RemoteTrackPublication, participant: RemoteParticipant): void {
    const userId = uidOf(participant.identity)
    const kind = audioKind(publication.trackName, publication.source)
    const isWanted =
      (kind !== 'share' || isStreamWatched(userId)) &&
      wantAudio({
        deafened: this.deafened,
        volume: userId === null ? undefined : volumeOf(userId),
        kind,
        sbMuted: userId !== null && isSoundboardMuted(userId),
      })
    if (publication.isDesired !== isWanted) publication.setSubscribed(isWanted)
  }

  add(
    client: LiveKitClient,
    track: RemoteTrack,
    publication: RemoteTrackPublication,
    participant: RemoteParticipant,
  ): void {
    const kind = audioKind(publication.trackName, publication.source)
    const voice = { track, kind, userId: uidOf(participant.identity), gain: null }
    this.voices.set(track.sid ?? '', voice)
    this.applyVolume(voice)
    client.play(track)
  }

  /** A track that came is silent until its first packets have been through the line and the decoder. */
  async heard(): Promise<number[]> {
    const voices = [...this.voices.values()].filter(({ kind }) => kind === 'mic')
    const sounds = await Promise.all(voices.map(async ({ track }) => hasSounded(await statsOf(track))))
    return voices.flatMap(({ userId }, index) => (sounds[index] && userId) || [])
  }

  /** This person is heard by another engine from now on. */
  yieldPeer(userId: number): void {
    this.yielded.add(userId)
    this.applyVolumes()
  }

  remove(client: LiveKitClient, track: RemoteTrack): void {
    if (this.voices.delete(track.sid ?? '')) client.silence(track)
  }

  clear(client: LiveKitClient): void {
    for (const { track } of [...this.voices.values()]) this.remove(client, track)
  }

  applyVolumes(): void {
    for (const voice of this.voices.values()) this.applyVolume(voice)
  }

  async inbound(): Promise<InboundTotals> {
    return inboundTotals(await Promise.all([...this.voices.values()].map(({ track }) => statsOf(track))))
  }

  private applyVolume(voice: Voice): void {
    const volume = voice.userId === null ? VOLUME.normal : volumeOf(voice.userId)
    const isSilent = this.held || this.deafened || this.yielded.has(voice.userId ?? 0)
    const gain = isSilent ? 0 : volume / 100
    if (gain === voice.gain) return
    voice.gain = gain
    const track = voice.track as RemoteAudioTrack
    track.setVolume(gain)
  }
}
