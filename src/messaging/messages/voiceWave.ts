import type { MessageMeta, User, VoiceInput, VoiceMeta } from '@/core/protocol'
import type { EventPayload } from '@/messaging/eventPayload'
import { clamp } from '@/ui/motion/motionRules'
import type { Message } from './records'

export const WAVE_LEN = 100
export const WAVE_MAX = 31
export const VOICE_MIN_S = 0.3
export const VOICE_MAX_S = 7200
/** A bar and its gap, in px. */
export const BAR_STEP = 4

/** It comes as a file; older clients say so by the type. */
export const isVoiceNote = ({ type, meta }: { type: string; meta?: MessageMeta | null }): boolean =>
  type === 'voice' || Boolean(meta?.voice)

const MAX_LEVELS = 128
const MAX_TEXT = 200
const MIN_BAR = 2
const MIN_BARS = 38
/** A recording of nothing but hiss is not blown up to full height. */
const MIN_PEAK = 0.06

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'

const toLevel = (value: number) => clamp(Math.round(value) || 0, 0, WAVE_MAX)

/** A meter reading as a linear level from 0 to 1. */
export function levelFromDb(db: number | null | undefined): number {
  return typeof db === 'number' && Number.isFinite(db) ? Math.min(1, 10 ** (db / 20)) : 0
}

export function resamplePeaks(levels: readonly number[], count: number): number[] {
  const input = levels.map((level) => (Number.isFinite(Number(level)) ? Math.max(0, Number(level)) : 0))
  const length = Math.max(0, Math.floor(count) || 0)
  const at = (index: number) => input[index] ?? 0
  if (!input.length) return new Array<number>(length).fill(0)
  return Array.from({ length }, (_, i) => {
    if (input.length < length) {
      const place = length === 1 ? 0 : (i * (input.length - 1)) / (length - 1)
      const low = Math.floor(place)
      return at(low) + (at(Math.min(input.length - 1, low + 1)) - at(low)) * (place - low)
    }
    const start = Math.floor((i * input.length) / length)
    const end = Math.max(start + 1, Math.floor(((i + 1) * input.length) / length))
    return Math.max(...input.slice(start, end))
  })
}

export function waveFromLevels(levels: readonly number[], count = WAVE_LEN): number[] {
  const peaks = resamplePeaks(levels, count)
  const top = peaks.reduce((highest, peak) => Math.max(highest, peak), MIN_PEAK)
  return peaks.map((peak) => toLevel((peak / top) * WAVE_MAX))
}

export function voicePayload(ms: number, levels: readonly number[]): VoiceInput {
  const duration = Math.max(0, Number(ms) || 0) / 1000
  return levels.length ? { duration, waveform: encodeWaveform(waveFromLevels(levels)) } : { duration }
}

export function encodeWaveform(levels: readonly number[]): string {
  let text = ''
  for (let i = 0; i < levels.length; i += 3) {
    const [a, b, c] = [levels[i], levels[i + 1], levels[i + 2]]
    const bits = (toLevel(a ?? 0) << 16) | (toLevel(b ?? 0) << 8) | toLevel(c ?? 0)
    const digits = [18, 12, 6, 0].map((shift) => ALPHABET.charAt((bits >> shift) & 63)).join('')
    text += b === undefined ? `${digits.slice(0, 2)}==` : c === undefined ? `${digits.slice(0, 3)}=` : digits
  }
  return text
}

/** The bytes of a waveform text, null when it is none. */
function bytesOf(text: unknown): number[] | null {
  if (typeof text !== 'string' || text.length > MAX_TEXT) return null
  if (!/^[A-Za-z0-9+/]+={0,2}$/.test(text) || text.length % 4 === 1) return null
  const bytes: number[] = []
  let bits = 0
  let held = 0
  for (const digit of text.replace(/=+$/, '')) {
    bits = ((bits << 6) | ALPHABET.indexOf(digit)) & 0xffff
    held += 6
    if (held < 8) continue
    held -= 8
    bytes.push((bits >> held) & 255)
  }
  return bytes.length > 0 && bytes.length <= MAX_LEVELS ? bytes : null
}

export function decodeWaveform(text: string | null | undefined): number[] | null {
  return bytesOf(text)?.map(toLevel) ?? null
}

/** What the service will make of a voice note, for the local bubble. Unlike a reader it refuses wrong levels. */
export function normalizeVoiceMeta(
  voice: Partial<VoiceInput & VoiceMeta> | null | undefined,
): VoiceMeta | null {
  if (!voice || typeof voice !== 'object') return null
  const duration = Number(voice.duration ?? voice.d)
  const levels = bytesOf(voice.waveform ?? voice.w)
  const meta: VoiceMeta = {}
  if (duration >= VOICE_MIN_S && duration <= VOICE_MAX_S) meta.d = Math.round(duration * 10) / 10
  if (levels?.every((level) => level <= WAVE_MAX)) meta.w = encodeWaveform(levels)
  return meta.d === undefined && meta.w === undefined ? null : meta
}

/** For forwarding or sending again. */
export function voicePayloadOf(meta: MessageMeta | null | undefined): Partial<VoiceInput> | null {
  const { d, w } = meta?.voice ?? {}
  if (d == null && !w) return null
  return { ...(d != null && { duration: d }), ...(w && { waveform: w }) }
}

type WithMeta = Pick<Message, 'meta'>

export const voiceWaveOf = (message: WithMeta): number[] | null => decodeWaveform(message.meta?.voice?.w)

export function voiceDurationOf(message: WithMeta): number | null {
  const duration = Number(message.meta?.voice?.d)
  return Number.isFinite(duration) && duration > 0 ? duration : null
}

export function bubbleBarCount(duration: number | null | undefined): number {
  const share = Number.isFinite(duration) ? clamp(Number(duration) / 10, 0, 1) : 0
  return Math.max(MIN_BARS, Math.round(20 + 25 * share))
}

export function barHeights(
  levels: readonly number[] | null | undefined,
  count: number,
  tallest: number,
): number[] {
  return resamplePeaks(levels ?? [], count).map((level) =>
    Math.max(MIN_BAR, Math.round((tallest * level) / WAVE_MAX)),
  )
}

export function isUnplayedVoice(
  message: Pick<Message, 'id' | 'listened'>,
  {
    mine = false,
    channel = false,
    saved = false,
    receiptsOn = true,
    channelPlayed = false,
  }: {
    mine?: boolean
    channel?: boolean
    /** In the user's own saved messages. */
    saved?: boolean
    receiptsOn?: boolean
    /** Played in the channel on this device. */
    channelPlayed?: boolean
  } = {},
): boolean {
  if (!(message.id > 0) || message.listened === true) return false
  return mine ? !channel && !saved && receiptsOn : !(channel && channelPlayed)
}

type PlayedEvent = EventPayload<'message:played'>

/** Without read receipts the user sees only what they played themselves. */
export function playedEventApplies(
  event: Pick<PlayedEvent, 'userId'>,
  me: Pick<User, 'id' | 'readReceipts'> | null | undefined,
): boolean {
  return !!me && (Number(event.userId) === me.id || me.readReceipts !== false)
}

/** A note is listened to by the one who did not send it. */
export function playedMarks(message: Pick<Message, 'senderId'>, byMe: boolean, meId: number): boolean {
  return byMe !== (message.senderId === meId)
}
