import { closeStream } from '@/platform/calls/closeStream.web'
import type { CameraEvents, CameraFacing } from './tavikVideoTypes'

const SIZE = { width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 15 } }

type TellCamera = <Event extends keyof CameraEvents>(event: Event, payload: CameraEvents[Event]) => void

export async function openCamera(facing: CameraFacing): Promise<MediaStream> {
  const facingMode = facing === 'front' ? 'user' : 'environment'
  return navigator.mediaDevices.getUserMedia({ video: { ...SIZE, facingMode } })
}

/**
 * Makes single pictures of what the camera sees. Plain browser code, since a phone runs it in a hidden page.
 */
export class Camera {
  private readonly video = document.createElement('video')
  private readonly canvas = new OffscreenCanvas(1, 1)
  private facing: CameraFacing = 'front'
  private stream: MediaStream | null = null
  /** Rises whenever it is started or stopped: a camera that opens later is closed again. */
  private turn = 0

  constructor(
    private readonly tell: TellCamera,
    /** Hears what the camera sees now; null while it is off. */
    private readonly onStream: (stream: MediaStream | null, facing: CameraFacing) => void = () => {},
  ) {
    this.video.muted = true
    this.video.playsInline = true
  }

  async start(facing: CameraFacing): Promise<void> {
    this.stop()
    await this.open(facing)
  }

  stop(): void {
    this.turn += 1
    this.show(null)
  }

  async setFacing(facing: CameraFacing): Promise<void> {
    const before = this.facing
    // Many phones open one camera at a time.
    this.stop()
    const { turn } = this
    const isOurs = () => turn === this.turn
    try {
      await this.open(facing)
    } catch (error) {
      if (isOurs()) await this.open(before).catch(() => isOurs() && this.lose())
      throw error
    }
  }

  async requestFrame(id: number, maxWidth: number, quality: number): Promise<void> {
    const { video, canvas } = this
    if (!this.stream || !video.videoWidth) return
    const scale = Math.min(1, maxWidth / video.videoWidth)
    const width = Math.round(video.videoWidth * scale)
    const height = Math.round(video.videoHeight * scale)
    // A new size empties the canvas, which takes time.
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    canvas.getContext('2d')?.drawImage(video, 0, 0, width, height)
    const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
    this.tell('onFrame', { id, width, height, data: new Uint8Array(await blob.arrayBuffer()) })
  }

  private async open(facing: CameraFacing): Promise<void> {
    const { turn } = this
    const stream = await openCamera(facing)
    if (turn !== this.turn) {
      closeStream(stream)
      return
    }
    for (const track of stream.getTracks()) track.onended = () => stream === this.stream && this.lose()
    this.facing = facing
    this.show(stream)
    await this.video.play()
  }

  private lose(): void {
    this.stop()
    this.tell('onLost', {})
  }

  private show(stream: MediaStream | null): void {
    closeStream(this.stream)
    this.stream = stream
    this.video.srcObject = stream
    this.onStream(stream, this.facing)
  }
}
