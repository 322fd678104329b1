import type { CallScope } from '@/core/protocol'
import type { AppSocket } from '@/core/service/socket'
import { recordOrNull } from '@/core/unknownValues'
import { pushRtt, rttOf } from '../callRules'
import { lkFlag } from './lkFlag'
import type { LkMicrophone } from './lkMicrophone'
import { type InboundTotals, LK_QUALITY_MS, qualityFromStats } from './lkRules'
import type { LkVoices } from './lkVoices'

const PING_MS = 5000

export interface LkPlace {
  socket: AppSocket
  scope: CallScope
  id: number
  seat: string
  /** The LiveKit server, and which of the service's choices it was. */
  node: string
  g: number
}

/** In ms; null when the report tells none. */
function rttFromStats(report: RTCStatsReport): number | null {
  let named: unknown
  let nominated: unknown
  report.forEach((entry: Record<string, unknown>) => {
    if (entry.type === 'transport' && entry.selectedCandidatePairId)
      named = report.get(String(entry.selectedCandidatePairId))
    if (entry.type === 'candidate-pair' && entry.nominated && entry.state === 'succeeded') nominated = entry
  })
  const seconds = recordOrNull(named ?? nominated)?.currentRoundTripTime
  return typeof seconds === 'number' && seconds >= 0 ? seconds * 1000 : null
}

/** What the service hears of a call on LiveKit: that it lives, how far it is, and how well it sounds. */
export class LkReports {
  rttMs: number | null = null
  private rttSamples: number[] = []
  private lastPingAt = Date.now()
  private isReadingRtt = false
  private isReadingQuality = false
  private heard: InboundTotals | null = null
  private nextQualityAt = 0

  constructor(
    private readonly place: LkPlace,
    private readonly microphone: LkMicrophone,
    private readonly voices: LkVoices,
  ) {}

  tick(now: number, isConnected: boolean): void {
    if (this.place.socket.connected && now - this.lastPingAt >= PING_MS) this.ping(now)
    if (!isConnected || this.isReadingQuality || now < this.nextQualityAt) return
    this.nextQualityAt = now + LK_QUALITY_MS
    this.isReadingQuality = true
    void this.reportQuality()
      .catch(() => {})
      .finally(() => (this.isReadingQuality = false))
  }

  private ping(now: number): void {
    const { socket, scope, id, seat } = this.place
    this.lastPingAt = now
    const rtt = this.rttMs === null ? {} : { rtt: this.rttMs }
    socket.emit('call:ping', { scope, id, t: now, ...rtt, seat, lk: lkFlag(now), via: 'lk' })
    if (this.isReadingRtt) return
    this.isReadingRtt = true
    void this.readRtt()
      .catch(() => {})
      .finally(() => (this.isReadingRtt = false))
  }

  private async readRtt(): Promise<void> {
    const report = await this.microphone.stats()
    const rtt = report && rttFromStats(report)
    if (rtt === null) return
    this.rttSamples = pushRtt(this.rttSamples, rtt)
    this.rttMs = rttOf(this.rttSamples)
  }

  /** The first reading only sets the mark that the next ones count from. */
  private async reportQuality(): Promise<void> {
    const before = this.heard
    this.heard = await this.voices.inbound()
    const quality = qualityFromStats(before, this.heard)
    const { socket, scope, id, node, g } = this.place
    if (quality.frames > 0 && socket.connected)
      socket.emit('voice:quality', { scope, id, node, g, ...quality })
  }
}
