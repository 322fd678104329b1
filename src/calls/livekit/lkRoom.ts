import type {
  DisconnectReason,
  Participant,
  RemoteParticipant,
  Room,
  RoomEventCallbacks,
} from 'livekit-client'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { liveEngines } from '../liveEngines'
import type { LkMicrophone } from './lkMicrophone'
import { uidOf } from './lkRules'
import type { LkVideo } from './lkVideo'
import type { LkVoices } from './lkVoices'

interface RoomParts {
  microphone: LkMicrophone
  voices: LkVoices
  video: LkVideo
}

interface RoomHooks {
  /** The connection is away; the client tries to get it back. */
  onLost(): void
  onBack(): void
  /** For good. `byServer`: the server has ended the user's place, as when it closes the room. */
  onGone(byServer: boolean): void
  onSpeakers(speakers: Participant[]): void
}

let hasGlobals = false

/** A LiveKit room, and who in it is heard and seen. */
export class LkRoom {
  isConnected = false
  private client: LiveKitClient | null = null
  private room: Room | null = null
  private left = false
  private readonly met = new Set<number | null>()
  private readonly unbind: (() => void)[] = []

  constructor(
    private readonly parts: RoomParts,
    private readonly hooks: RoomHooks,
  ) {}

  /** May throw: a room cannot be made with this client. */
  open(client: LiveKitClient): void {
    if (!hasGlobals) client.registerGlobals()
    hasGlobals = true
    const room = new client.LK.Room({ adaptiveStream: false, dynacast: true, ...client.roomOptions })
    this.client = client
    this.room = room
    this.parts.video.open(client, room)
    this.bind(client, room)
    liveEngines.add(this)
  }

  async enter(url: string, token: string): Promise<void> {
    const { client, room } = this
    if (!client || !room) return
    await room.connect(url, token, { autoSubscribe: false })
    if (!this.left) await this.parts.microphone.publish(client, room.localParticipant)
    if (this.left) return
    this.isConnected = true
    this.reconcileAll()
  }

  leave(): void {
    const { client, room, parts } = this
    this.left = true
    this.isConnected = false
    liveEngines.delete(this)
    for (const undo of this.unbind.splice(0)) undo()
    parts.video.end()
    parts.microphone.close()
    if (client) parts.voices.clear(client)
    void room?.disconnect().catch(() => {})
  }

  /** Fetches what is wanted now, and no more. */
  reconcileAll(): void {
    // Voices may go on while the room itself is away.
    this.parts.voices.applyVolumes()
    if (!this.isConnected) return
    for (const participant of this.participants())
      for (const publication of participant.trackPublications.values())
        this.reconcile(publication as never, participant)
    this.parts.video.tellSharers()
  }

  syncWatched(): void {
    this.reconcileAll()
  }

  syncVideo(): void {
    for (const participant of this.isConnected ? this.participants() : [])
      for (const publication of participant.videoTrackPublications.values())
        this.reconcile(publication as never, participant)
  }

  /** Those of whom nothing comes: their own line is lost, or they have not found the way here. */
  missing(userIds: readonly number[]): number[] {
    const here = this.participants().filter(({ connectionQuality }) => connectionQuality !== 'lost')
    const heard = here.map(({ identity }) => uidOf(identity))
    for (const userId of heard) this.met.add(userId)
    return userIds.filter((userId) => !heard.includes(userId))
  }

  hasMet(userId: number): boolean {
    return this.met.has(userId)
  }

  private participants(): RemoteParticipant[] {
    return [...(this.room?.remoteParticipants.values() ?? [])]
  }

  private reconcile(...[publication, participant]: Parameters<LkVoices['reconcile']>): void {
    const { video, voices } = this.parts
    const part = publication.kind === 'video' ? video : voices
    part.reconcile(publication, participant)
  }

  private bind(client: LiveKitClient, room: Room): void {
    const { RoomEvent } = client.LK
    const { hooks } = this
    const { video, voices } = this.parts
    const on = <Event extends keyof RoomEventCallbacks>(event: Event, handler: RoomEventCallbacks[Event]) => {
      room.on(event, handler)
      this.unbind.push(() => room.off(event, handler))
    }
    // The first comes at once, the second only when voices have stopped too.
    for (const event of [RoomEvent.SignalReconnecting, RoomEvent.Reconnecting] as const)
      on(event, () => {
        this.isConnected = false
        hooks.onLost()
      })
    on(RoomEvent.Reconnected, () => {
      this.isConnected = true
      hooks.onBack()
      this.reconcileAll()
    })
    on(RoomEvent.Disconnected, (reason) => this.onDisconnected(client, reason))
    on(RoomEvent.LocalTrackUnpublished, (publication) => video.localEnded(publication))
    on(RoomEvent.TrackPublished, (publication, participant) => {
      if (this.isConnected) this.reconcile(publication, participant)
      video.tellSharers()
    })
    on(RoomEvent.TrackUnpublished, () => video.tellSharers())
    on(RoomEvent.ParticipantConnected, () => video.tellSharers())
    on(RoomEvent.ParticipantDisconnected, (participant) => video.tellSharers(participant))
    on(RoomEvent.TrackSubscribed, (track, publication, participant) => {
      if (track.kind === 'video') video.add(track, publication, participant)
      else voices.add(client, track, publication, participant)
    })
    on(RoomEvent.TrackUnsubscribed, (track, publication) => {
      if (track.kind === 'video') video.remove(publication)
      else voices.remove(client, track)
    })
    for (const event of [RoomEvent.TrackMuted, RoomEvent.TrackUnmuted] as const)
      on(event, (publication) => video.restChanged(publication))
    on(RoomEvent.ActiveSpeakersChanged, hooks.onSpeakers)
  }

  private onDisconnected({ LK }: LiveKitClient, reason?: DisconnectReason): void {
    const { DisconnectReason: Reason } = LK
    if (reason === Reason.CLIENT_INITIATED) return
    const byServer = [
      Reason.DUPLICATE_IDENTITY,
      Reason.PARTICIPANT_REMOVED,
      Reason.ROOM_DELETED,
      Reason.SERVER_SHUTDOWN,
    ]
    this.hooks.onGone(reason !== undefined && byServer.includes(reason))
  }
}
