import { CAMERA_LADDER, CameraLadder, type CameraTier, type LineVerdict } from './cameraLadder'

/** So many frames on their way hold the next one back. */
const MAX_UNACKED = 3
/** An older one on its way holds the next one back by itself. */
const STUCK_MS = 500
export const ACK_TIMEOUT_MS = 4000
const ENCODING_MS = 3000
const SAMPLES_MS = 20_000
/** In a row: the service no longer answers. */
const MOST_TIMEOUTS = 3
export const MOST_BUFFERED = 65_536
/** A tick may come a little early. */
const SLACK_MS = 8
// How long frames queue on their way.
const CONGESTED_MS = 250
const CLEAN_MS = 80

type HoldReason = 'rate' | 'offline' | 'encoding' | 'buffered' | 'window' | 'stuck'

interface Sample {
  t: number
  ms: number
}

const newer = (samples: Sample[], since: number) => samples.filter(({ t }) => t >= since)
const p90 = (sorted: readonly number[]) =>
  sorted[Math.min(sorted.length - 1, Math.floor(0.9 * sorted.length))] ?? 0

/**
 * Paces the camera's frames and holds them back while the line is full. It judges the line by the answers of
 * the service, and without them by what waits in this device.
 */
export class VideoSender {
  readonly stats = { sent: 0 }
  private readonly ladder = new CameraLadder()
  private ackSeen = false
  private nextId = 1
  private inFlight: { id: number; t: number; wallT: number }[] = []
  /** From sending to the answer. */
  private lat: Sample[] = []
  /** From sending to the service, by two clocks that differ by an unknown but steady time. */
  private owd: Sample[] = []
  private timeoutsInRow = 0
  private nextDue = 0
  /** null while no frame is being made. */
  private encodingSince: number | null = null

  constructor(
    private readonly now: () => number = Date.now,
    private readonly wall: () => number = Date.now,
  ) {}

  get tier(): CameraTier {
    return this.ladder.tier
  }

  get notch(): number {
    return this.ladder.notch
  }

  get tickFps(): number {
    return CAMERA_LADDER[0]?.fps ?? 0
  }

  /** Why no frame may be made now; null when one may. */
  gate(connected: boolean, bufferedAmount = 0): HoldReason | null {
    const now = this.now()
    this.expire(now)
    this.ladder.adapt(now, (ratio, ticks) => this.judge(now, ratio, ticks))
    if (now < this.nextDue - SLACK_MS) return 'rate'
    this.ladder.noteTick()
    if (!connected) return 'offline'
    if (this.encodingSince !== null && now - this.encodingSince < ENCODING_MS) return 'encoding'
    const congestion = this.congestion(now, bufferedAmount)
    if (congestion) {
      this.ladder.noteCongestion()
      return congestion
    }
    const interval = 1000 / this.tier.fps
    const keepsUp = this.nextDue > 0 && now - this.nextDue < interval
    this.nextDue = (keepsUp ? this.nextDue : now) + interval
    return null
  }

  beginEncode(): void {
    this.encodingSince = this.now()
  }

  endEncode(): void {
    this.encodingSince = null
  }

  /** Gives the number under which the frame's answer is told. */
  sent(): number {
    const id = this.nextId
    this.nextId += 1
    this.inFlight.push({ id, t: this.now(), wallT: this.wall() })
    this.stats.sent += 1
    return id
  }

  acked(id: number, ok = true, serverTime?: number): void {
    const frame = this.inFlight.find((entry) => entry.id === id)
    if (!frame) return
    this.inFlight = this.inFlight.filter((entry) => entry !== frame)
    if (!ok) {
      this.timedOut()
      return
    }
    const t = this.now()
    this.ackSeen = true
    this.timeoutsInRow = 0
    this.lat.push({ t, ms: t - frame.t })
    if (Number.isFinite(serverTime)) this.owd.push({ t, ms: Number(serverTime) - frame.wallT })
  }

  private timedOut(): void {
    this.timeoutsInRow += 1
    if (this.timeoutsInRow < MOST_TIMEOUTS || !this.ackSeen) return
    this.ackSeen = false
    this.inFlight = []
    this.lat = []
    this.owd = []
  }

  private expire(now: number): void {
    for (;;) {
      const oldest = this.inFlight[0]
      if (!oldest || now - oldest.t <= ACK_TIMEOUT_MS) break
      this.inFlight.shift()
      this.timedOut()
    }
    this.lat = newer(this.lat, now - SAMPLES_MS)
    this.owd = newer(this.owd, now - SAMPLES_MS)
  }

  private congestion(now: number, bufferedAmount: number): HoldReason | null {
    if (!this.ackSeen) return bufferedAmount > 0 && this.stats.sent > 0 ? 'buffered' : null
    if (bufferedAmount > MOST_BUFFERED) return 'buffered'
    const horizon = this.uplinkHorizon(now)
    const live = this.inFlight.filter(({ t }) => now - t < horizon)
    if (live.length >= MAX_UNACKED) return 'window'
    return live[0] && now - live[0].t > STUCK_MS ? 'stuck' : null
  }

  /** A frame that left longer ago has reached the service; only its answer is still on its way. */
  private uplinkHorizon(now: number): number {
    if (!this.owd.length) return Infinity
    const base = this.lat.length ? 0.75 * Math.min(...this.lat.map(({ ms }) => ms)) : 150
    return Math.max(250, base + p90(this.queueSamples(now, 3000)) + 100)
  }

  /** How much longer than the fastest the last frames took, the shortest first. */
  private queueSamples(now: number, span: number): number[] {
    const samples = this.owd.length ? this.owd : this.lat
    const base = Math.min(...samples.map(({ ms }) => ms))
    return newer(samples, now - span)
      .map(({ ms }) => ms - base)
      .sort((a, b) => a - b)
  }

  private judge(now: number, ratio: number, ticks: number): LineVerdict {
    if (!this.ackSeen || !(this.lat.length || this.owd.length)) {
      if (!ticks) return 'unclear'
      return ratio > 0.3 ? 'congested' : ratio === 0 ? 'clean' : 'unclear'
    }
    const queue = this.queueSamples(now, 2000)
    const median = queue[Math.floor(queue.length / 2)] ?? 0
    if (median > CONGESTED_MS || ratio > 0.5) return 'congested'
    return queue.length && p90(queue) < CLEAN_MS && ratio < 0.1 ? 'clean' : 'unclear'
  }
}
