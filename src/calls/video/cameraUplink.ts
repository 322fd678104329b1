import { CALL_ID_KEY } from '@/calls/engine/relayFormat'
import { socketQueue } from '@/calls/engine/socketQueue'
import type { CallScope } from '@/core/protocol'
import type { AppSocket } from '@/core/service/socket'
import type { CameraFacing, CameraFrame, TavikVideoModule } from '@/platform/camera/tavikVideoTypes'
import { ACK_TIMEOUT_MS, MOST_BUFFERED, VideoSender } from './videoSender'

export const VIDEO_FRAME_EVENT = { conv: 'call:video-frame', channel: 'channel:call:video-frame' } as const
export const VIDEO_OFF_EVENT = { conv: 'call:video-off', channel: 'channel:call:video-off' } as const

const LEAST_BYTES = 4

interface UplinkOptions {
  facing?: CameraFacing
  now?: () => number
  wall?: () => number
  /** Hears the size of the pictures whenever it changes. */
  onSize?: (width: number, height: number) => void
  /** Hears it when the camera was taken away; it is off then. */
  onLost?: () => void
}

export function socketBacklog(socket: AppSocket | null): number {
  if (!socket) return 0
  const { bytes, packets } = socketQueue(socket)
  return bytes + (packets ? MOST_BUFFERED + 1 : 0)
}

/** How often the camera was started: a call that is over may still wait for it, and must not close it for the next. */
let starts = 0

/** Sends the user's camera over the service's own connection, picture by picture. */
export class CameraUplink {
  facing: CameraFacing
  readonly sender: VideoSender
  private on = false
  private paused = false
  private disposed = false
  private running = false
  private starting: Promise<void> | null = null
  /** Its own last one. */
  private ownStart = 0
  private timer: ReturnType<typeof setInterval> | undefined
  private subscriptions: { remove(): void }[] = []
  private seq = 0
  /** Of the picture that was asked for; 0 for none. */
  private pendingId = 0
  private size = ''

  constructor(
    private readonly native: TavikVideoModule,
    private readonly socket: () => AppSocket | null,
    private readonly scope: CallScope,
    private readonly callId: number,
    private readonly options: UplinkOptions = {},
  ) {
    this.facing = options.facing ?? 'front'
    this.sender = new VideoSender(options.now, options.wall)
  }

  async enable(): Promise<void> {
    if (this.disposed) return
    this.on = true
    try {
      await this.reconcile()
    } catch (error) {
      this.on = false
      throw error
    }
  }

  disable(): void {
    this.on = false
    void this.reconcile().catch(() => {})
  }

  async setPaused(paused: boolean): Promise<void> {
    this.paused = paused
    await this.reconcile()
  }

  async flip(): Promise<CameraFacing> {
    const facing = this.facing === 'front' ? 'back' : 'front'
    if (this.running) await this.native.setFacing(facing)
    this.facing = facing
    this.size = ''
    return facing
  }

  /** For good. */
  dispose(): void {
    this.disposed = true
    this.disable()
  }

  private get wanted(): boolean {
    return this.on && !this.paused && !this.disposed
  }

  private async reconcile(): Promise<void> {
    // Two that waited for the same start must not both begin the next.
    while (this.starting) await this.starting.catch(() => {})
    if (!this.wanted) this.halt()
    else if (!this.running) await this.begin()
  }

  private async begin(): Promise<void> {
    starts += 1
    this.ownStart = starts
    this.starting = this.native.start(this.facing)
    try {
      await this.starting
    } catch (error) {
      this.stopNative()
      throw error
    } finally {
      this.starting = null
    }
    this.running = true
    this.subscriptions = [
      this.native.addListener('onFrame', (frame) => this.send(frame)),
      this.native.addListener('onLost', () => {
        this.disable()
        this.options.onLost?.()
      }),
    ]
    this.timer = setInterval(() => this.tick(), 1000 / this.sender.tickFps)
    if (!this.wanted) this.halt()
  }

  private halt(): void {
    if (!this.running) return
    this.running = false
    clearInterval(this.timer)
    for (const subscription of this.subscriptions) subscription.remove()
    this.pendingId = 0
    this.size = ''
    this.sender.endEncode()
    this.stopNative()
    const socket = this.socket()
    // Held back it would arrive before the call is joined again, and be passed on to nobody.
    if (socket?.connected) this.tellOff()
    else socket?.once('connect', () => this.tellOff())
  }

  private tellOff(): void {
    if (!this.running) this.emit(VIDEO_OFF_EVENT[this.scope], {})
  }

  private stopNative(): void {
    if (this.ownStart !== starts) return
    try {
      this.native.stop()
    } catch {
      // It has ended by itself.
    }
  }

  private tick(): void {
    const socket = this.socket()
    if (this.sender.gate(socket?.connected ?? false, socketBacklog(socket))) return
    this.seq += 1
    this.pendingId = this.seq
    this.sender.beginEncode()
    const { maxW, quality } = this.sender.tier
    this.native.requestFrame(this.pendingId, maxW, Math.round(quality * 100))
  }

  private send({ id, width, height, data }: CameraFrame): void {
    if (!this.running || id !== this.pendingId) return
    this.pendingId = 0
    this.sender.endEncode()
    const size = `${width}×${height}`
    if (width > 0 && height > 0 && size !== this.size) {
      this.size = size
      this.options.onSize?.(width, height)
    }
    if (!this.socket()?.connected || data.length < LEAST_BYTES) return
    const sent = this.sender.sent()
    const answered = (error: Error | null, _answer?: unknown, clock?: unknown) =>
      this.sender.acked(sent, !error, typeof clock === 'number' ? clock : undefined)
    this.emit(VIDEO_FRAME_EVENT[this.scope], { frame: data.slice().buffer, screen: 0 }, answered)
  }

  private emit(event: string, payload: object, answered?: (error: Error | null) => void): void {
    const socket = this.socket()
    if (!socket) return
    const target = answered ? socket.timeout(ACK_TIMEOUT_MS) : socket
    const emit = target.emit.bind(target) as (event: string, ...args: unknown[]) => void
    emit(event, { [CALL_ID_KEY[this.scope]]: this.callId, ...payload }, ...(answered ? [answered] : []))
  }
}
