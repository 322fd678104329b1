import type {
  LocalTrack,
  LocalTrackPublication,
  LocalVideoTrack,
  RemoteParticipant,
  RemoteTrack,
  RemoteTrackPublication,
  Room,
  Track,
  TrackPublication,
  TrackPublishOptions,
} from 'livekit-client'
import {
  dropLkPicture,
  type FrameSize,
  isStreamWatched,
  setLkPicture,
  setLkSharers,
  setSelfStream,
} from '@/calls/video/videoFrames'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'
import { streamUrl } from '@/platform/calls/streamUrls'
import type { CameraFacing } from '@/platform/camera/tavikVideoTypes'
import type { PictureEngine } from '../engine/engineTypes'
import { isLkVideoWanted } from '../liveEngines'
import { onDeviceLost } from './deviceLoss'
import { uidOf } from './lkRules'

const CAPTURE = { width: 640, height: 480, frameRate: 15 }
const CAMERA_BITRATE = 1_000_000
const SHARE_BITRATE = 2_000_000
const SHARE_FPS = 24

const facingMode = (facing: CameraFacing) => (facing === 'front' ? 'user' : 'environment')

/** null for a track without pictures yet. */
const urlOf = ({ mediaStream }: Track) => (mediaStream ? streamUrl(mediaStream as never) : null)

function sizeOf({ dimensions, source }: RemoteTrackPublication): FrameSize | null {
  const { width = 0, height = 0 } = dimensions ?? {}
  return width > 0 && height > 0 ? { w: width, h: height, screen: source === 'screen_share' } : null
}

/** Cameras and shared screens in a LiveKit room. */
export class LkVideo implements PictureEngine {
  onShareEnded: (() => void) | null = null
  onCameraLost: (() => void) | null = null
  private client: LiveKitClient | null = null
  private camera: LocalVideoTrack | null = null
  private facing: CameraFacing = 'front'
  private share: LocalTrack | null = null
  private ended = false
  /** The pictures of others that come, by track. */
  private readonly shown = new Map<string, { publication: RemoteTrackPublication; userId: number }>()

  private room: Room | null = null

  constructor(
    private readonly myId: number,
    /** The camera may be wanted before the room is entered. */
    private readonly entered: () => Promise<unknown>,
  ) {}

  open(client: LiveKitClient, room: Room): void {
    this.client = client
    this.room = room
  }

  async setCamera(on: boolean, facing: CameraFacing): Promise<{ facing: CameraFacing; aspect: number }> {
    if (on) await this.publishCamera(facing)
    else await this.unpublishCamera()
    return { facing, aspect: CAPTURE.width / CAPTURE.height }
  }

  async flipCamera(): Promise<CameraFacing> {
    const { camera, facing: before } = this
    if (!camera) return before
    const open = (facing: CameraFacing) => {
      this.facing = facing
      return camera.restartTrack({ facingMode: facingMode(facing), resolution: CAPTURE })
    }
    try {
      await open(before === 'front' ? 'back' : 'front')
    } catch (error) {
      // The other one was closed first.
      if (camera === this.camera) await open(before).catch(() => this.loseCamera(camera))
      throw error
    }
    return this.facing
  }

  async pauseCamera(paused: boolean): Promise<void> {
    const { camera } = this
    if (paused) await camera?.mute()
    // It was closed meanwhile, and another app may hold it now.
    else await camera?.unmute().catch(() => this.loseCamera(camera))
  }

  async setScreenShare(on: boolean): Promise<void> {
    const me = this.room?.localParticipant
    if (!on) return this.unpublishShare()
    if (!me || this.ended) throw new Error('lk-no-room')
    const [track] = await me.createScreenTracks({ audio: false })
    if (!track) throw new Error('no screen')
    await this.publish(track, {
      source: this.client?.LK.Track.Source.ScreenShare,
      videoCodec: 'vp8',
      simulcast: false,
      screenShareEncoding: { maxBitrate: SHARE_BITRATE, maxFramerate: SHARE_FPS },
      degradationPreference: 'balanced',
    })
    this.share = track
  }

  /**
   * The phone or the browser has its own button to end a shared screen. One that goes on is only published anew, over
   * a new connection.
   */
  localEnded({ source }: LocalTrackPublication): void {
    if (source !== 'screen_share' || !this.share?.isStopped) return
    void this.unpublishShare()
    this.onShareEnded?.()
  }

  reconcile(publication: RemoteTrackPublication, participant: RemoteParticipant): void {
    const isScreen = publication.source === 'screen_share'
    const isWanted = isLkVideoWanted() && (!isScreen || isStreamWatched(uidOf(participant.identity)))
    if (publication.isDesired !== isWanted) publication.setSubscribed(isWanted)
  }

  add(track: RemoteTrack, publication: RemoteTrackPublication, participant: RemoteParticipant): void {
    const userId = uidOf(participant.identity)
    const url = urlOf(track)
    if (userId === null || userId === this.myId || !url) return
    this.shown.set(publication.trackSid, { publication, userId })
    this.show(userId)
    this.applyQualities()
  }

  /** A camera rests while its owner's app is away. */
  restChanged({ trackSid }: TrackPublication): void {
    const userId = this.shown.get(trackSid)?.userId
    if (userId !== undefined) this.show(userId)
  }

  remove({ trackSid }: RemoteTrackPublication): void {
    const gone = this.shown.get(trackSid)
    if (!gone) return
    this.shown.delete(trackSid)
    this.show(gone.userId)
    this.applyQualities()
  }

  tellSharers(leaving?: RemoteParticipant): void {
    const sharers = [...(this.room?.remoteParticipants.values() ?? [])].filter(
      (one) =>
        one !== leaving &&
        [...one.videoTrackPublications.values()].some(({ source }) => source === 'screen_share'),
    )
    setLkSharers(
      sharers.flatMap(({ identity }) => uidOf(identity) ?? []).filter((userId) => userId !== this.myId),
    )
  }

  end(): void {
    this.ended = true
    setLkSharers([])
    void this.unpublishCamera()
    void this.unpublishShare()
    const userIds = new Set([...this.shown.values()].map(({ userId }) => userId))
    this.shown.clear()
    for (const userId of userIds) dropLkPicture(userId)
  }

  private async publishCamera(facing: CameraFacing): Promise<void> {
    await this.entered()
    const { client, room } = this
    if (!client || !room || this.ended) throw new Error('lk-no-room')
    const { LK } = client
    const me = room.localParticipant
    const [track] = await me.createTracks({
      video: { facingMode: facingMode(facing), resolution: CAPTURE },
    })
    if (!track) throw new Error('no camera')
    await this.publish(track, {
      source: LK.Track.Source.Camera,
      name: 'camera',
      videoCodec: 'vp8',
      simulcast: true,
      videoSimulcastLayers: [new LK.VideoPreset(320, 180, 150_000, 15)],
      videoEncoding: { maxBitrate: CAMERA_BITRATE, maxFramerate: CAPTURE.frameRate },
    })
    const camera = track as LocalVideoTrack
    this.camera = camera
    this.facing = facing
    this.showSelf()
    let picture = camera.mediaStreamTrack
    // Each time it opens it has a stream of its own.
    camera.on(LK.TrackEvent.Restarted, () => {
      client.release(picture)
      picture = camera.mediaStreamTrack
      this.showSelf()
    })
    onDeviceLost(camera, LK, () => this.loseCamera(camera))
  }

  /** The room may have been left while the device opened: then it closes again. */
  private async publish(track: LocalTrack, options: TrackPublishOptions): Promise<void> {
    try {
      if (!this.ended) await this.room?.localParticipant.publishTrack(track, options)
      if (this.ended) throw new Error('stopped')
    } catch (error) {
      await this.withdraw(track)
      throw error
    }
  }

  private async unpublishCamera(): Promise<void> {
    const { camera } = this
    this.camera = null
    setSelfStream(null)
    if (camera) await this.withdraw(camera)
  }

  private async unpublishShare(): Promise<void> {
    const { share } = this
    this.share = null
    if (!share) return
    share.stop()
    // While all is published anew, `unpublishTrack` finds nothing, and the others would keep a dead picture.
    await this.room?.localParticipant.setScreenShareEnabled(false).catch(() => {})
    this.client?.release(share.mediaStreamTrack)
  }

  private loseCamera(camera: LocalVideoTrack): void {
    if (camera !== this.camera) return
    void this.unpublishCamera()
    this.onCameraLost?.()
  }

  /** The camera closes whatever becomes of the room. */
  private async withdraw(track: LocalTrack): Promise<void> {
    track.stop()
    await this.room?.localParticipant.unpublishTrack(track).catch(() => {})
    this.client?.release(track.mediaStreamTrack)
  }

  private showSelf(): void {
    setSelfStream(this.camera && urlOf(this.camera), this.facing === 'front')
  }

  /** What came last, as a screen beside the camera. What rests is black: then a face says more. */
  private show(userId: number): void {
    const theirs = [...this.shown.values()].filter((one) => one.userId === userId)
    const publication = theirs.findLast(({ publication }) => !publication.isMuted)?.publication
    const url = publication?.track && urlOf(publication.track)
    if (url) setLkPicture(userId, url, sizeOf(publication))
    else dropLkPicture(userId)
  }

  private applyQualities(): void {
    if (!this.client) return
    const { HIGH, MEDIUM, LOW } = this.client.LK.VideoQuality
    const quality = [HIGH, HIGH, MEDIUM][this.shown.size] ?? LOW
    for (const { publication } of this.shown.values()) publication.setVideoQuality(quality)
  }
}
