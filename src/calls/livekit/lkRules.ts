import { numberOf, parseJson, recordOrNull } from '@/core/unknownValues'

export const LK_CONNECT_MS = 6000
export const LK_LOST_MS = 8000
export const LK_QUALITY_MS = 10_000
const MINUTE_MS = 60_000
/** After each failure of a streak LiveKit rests longer. */
const LK_POOR_STEPS_MS = [10, 30, 120, 360].map((minutes) => minutes * MINUTE_MS)
const LK_POOR_FORGET_MS = 12 * 60 * MINUTE_MS
/** A room held so long counts as good. */
export const LK_GOOD_MS = MINUTE_MS
const LK_OLD_POOR_MS = 24 * 60 * MINUTE_MS

/** How LiveKit has fared on this device. */
export interface LkPrefs {
  /** Nothing in the app sets it. */
  off: boolean
  // Epoch ms.
  poorUntil: number
  fails: number
  lastFailAt: number
}

const restAfter = (fails: number): number =>
  LK_POOR_STEPS_MS[Math.min(fails, LK_POOR_STEPS_MS.length) - 1] ?? 0

export function parseLkPrefs(text: string | null): LkPrefs {
  const stored = recordOrNull<Partial<Record<keyof LkPrefs, unknown>>>(parseJson(text)) ?? {}
  const off = stored.off === true
  const poorUntil = numberOf(stored.poorUntil)
  if (!('fails' in stored) && poorUntil > 0) {
    // Older versions rested for a whole day, and kept no count.
    const lastFailAt = poorUntil - LK_OLD_POOR_MS
    return { off, poorUntil: Math.min(poorUntil, lastFailAt + restAfter(1)), fails: 1, lastFailAt }
  }
  const fails = Math.max(0, Math.trunc(numberOf(stored.fails)))
  return { off, poorUntil, fails, lastFailAt: numberOf(stored.lastFailAt) }
}

export const lkCapable = ({ hasModule, prefs, now }: { hasModule: boolean; prefs: LkPrefs; now: number }) =>
  hasModule && !prefs.off && !(Number.isFinite(prefs.poorUntil) && prefs.poorUntil > now)

export function nextPoor(prefs: LkPrefs, failedAt: number, connectedMs = 0): LkPrefs {
  const goesOn =
    prefs.fails > 0 && failedAt - prefs.lastFailAt < LK_POOR_FORGET_MS && connectedMs < LK_GOOD_MS
  const fails = goesOn ? prefs.fails + 1 : 1
  return { off: prefs.off, poorUntil: failedAt + restAfter(fails), fails, lastFailAt: failedAt }
}

/** A participant's identity begins with the user's id. */
export function uidOf(identity: string | undefined): number | null {
  const id = Number(identity?.split('.')[0])
  return Number.isFinite(id) && id > 0 ? id : null
}

export function lkUrl(base: string, path: string): string {
  const address = base.replace(/\/+$/, '').replace(/^http(s?):/i, 'ws$1:')
  return address + (path.startsWith('/') ? path : `/${path}`)
}

const TOTALS = ['packetsReceived', 'packetsLost', 'concealedSamples', 'silentConcealedSamples'] as const
export type InboundTotals = Record<(typeof TOTALS)[number], number>

interface Report {
  forEach(take: (entry: unknown) => void): void
}

export function inboundTotals(reports: readonly (Report | null | undefined)[]): InboundTotals {
  const totals = { packetsReceived: 0, packetsLost: 0, concealedSamples: 0, silentConcealedSamples: 0 }
  for (const report of reports) {
    report?.forEach((value) => {
      const entry = recordOrNull(value)
      if (entry?.type !== 'inbound-rtp' || entry.kind !== 'audio') return
      for (const name of TOTALS) totals[name] += Math.max(0, numberOf(entry[name]))
    })
  }
  return totals
}

/** Whether any sound has come out of this track's decoder. */
export function hasSounded(report: Report | null | undefined): boolean {
  let found = false
  report?.forEach((value) => {
    if (numberOf(recordOrNull(value)?.jitterBufferEmittedCount) > 0) found = true
  })
  return found
}

const FRAME_SAMPLES = 960

/** In frames of 20 ms: those due since the last time, those lost, and those that came too late. */
export function qualityFromStats(before: InboundTotals | null, now: InboundTotals | null) {
  const none = { frames: 0, lost: 0, late: 0 }
  if (!before || !now) return none
  // A track that left took its counts along.
  if (TOTALS.some((name) => now[name] < before[name])) return none
  const since = (name: (typeof TOTALS)[number]) => now[name] - before[name]
  const lost = since('packetsLost')
  const concealed = Math.max(0, since('concealedSamples') - since('silentConcealedSamples'))
  return {
    frames: since('packetsReceived') + lost,
    lost,
    late: Math.max(0, Math.round(concealed / FRAME_SAMPLES) - lost),
  }
}

export type LkAudioKind = 'sb' | 'share' | 'mic'

/** A soundboard, the sound of a shared screen, or a voice. */
export function audioKind(trackName: string | undefined, source: string | undefined): LkAudioKind {
  if (trackName === 'sb') return 'sb'
  return source === 'screen_share_audio' ? 'share' : 'mic'
}

interface Ear {
  deafened: boolean
  /** In percent. */
  volume: number | undefined
  kind: LkAudioKind
  sbMuted: boolean
}

/** What would be silent is not fetched. */
export const wantAudio = ({ deafened, volume, kind, sbMuted }: Ear): boolean =>
  !deafened && volume !== 0 && !(kind === 'sb' && sbMuted)
