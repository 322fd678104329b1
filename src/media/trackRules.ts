import { formatSeconds } from '@/i18n/format'
import { isFa } from '@/i18n/langState'
import { localDigits, t } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'

export type AudioKind = 'voice' | 'music'

/** A playable voice note or music file. */
export interface Track {
  key: string
  /** The chat it was played from: "conv:12", "ch:3" or "msg". */
  origin: string
  messageId: number
  url: string
  kind: AudioKind
  fileName?: string | null
  fileSize?: number | null
  senderId: number | null
  senderName?: string
  senderAvatar?: string | null
  createdAt: string
}

/** What a music file tells about itself. */
export interface AudioTags {
  title?: string
  artist?: string
  album?: string
  durationSec?: number
}

export type ToAddress = (path: string) => string | null | undefined

export const RATES = [1, 1.5, 2] as const

const VOICE_EXTENSIONS: readonly string[] = ['.webm', '.ogg', '.oga', '.opus', '.amr']
const MUSIC_EXTENSIONS: readonly string[] = ['.mp3', '.m4a', '.aac', '.wav', '.flac']

/** "" for a name without one; a dot in front begins no extension. */
function extensionOf(fileName: string | null | undefined): string {
  const name = fileName ?? ''
  const dot = name.lastIndexOf('.')
  return dot > 0 ? name.slice(dot).toLowerCase() : ''
}

export function isAudioFileName(fileName: string | null | undefined): boolean {
  const extension = extensionOf(fileName)
  return VOICE_EXTENSIONS.includes(extension) || MUSIC_EXTENSIONS.includes(extension)
}

/** The composer names its recordings "voice-…". */
export function isVoiceNoteName(fileName: string | null | undefined): boolean {
  return /^voice-/i.test(fileName ?? '') || VOICE_EXTENSIONS.includes(extensionOf(fileName))
}

export const isMp3Name = (fileName: string | null | undefined): boolean => extensionOf(fileName) === '.mp3'

/** Older clients send the types "audio" and "voice". */
type AudioMessage = Pick<Message, 'fileName' | 'isDeleted'> & { type: Message['type'] | 'audio' | 'voice' }

export function audioKindOf({ type, fileName, isDeleted }: AudioMessage): AudioKind | null {
  if (isDeleted) return null
  if (type === 'voice') return 'voice'
  if (type !== 'file' && type !== 'audio') return null
  if (!fileName) return type === 'audio' ? 'music' : null
  if (isVoiceNoteName(fileName)) return 'voice'
  return isAudioFileName(fileName) ? 'music' : null
}

export function originOf(message: Pick<Message, 'conversationId' | 'channelId'>): string {
  if (typeof message.conversationId === 'number') return `conv:${message.conversationId}`
  return typeof message.channelId === 'number' ? `ch:${message.channelId}` : 'msg'
}

export const trackKey = (origin: string, messageId: number): string => `${origin}#${messageId}`

export function trackFromMessage(
  message: Message,
  toAddress: ToAddress,
  origin = originOf(message),
): Track | null {
  const { id, fileUrl, fileName, fileSize, senderId, senderName, senderAvatar, createdAt } = message
  if (message.sending || message.failed || !fileUrl || !(id > 0)) return null
  const kind = audioKindOf(message)
  const url = kind && toAddress(fileUrl)
  if (!url) return null
  return {
    key: trackKey(origin, id),
    origin,
    messageId: id,
    url,
    kind,
    fileName,
    fileSize,
    senderId: senderId ?? null,
    senderName,
    senderAvatar,
    createdAt,
  }
}

export function trackLabels(
  track: Pick<Track, 'kind' | 'senderName' | 'fileName'>,
  tags?: AudioTags | null,
): { title: string; artist: string } {
  if (track.kind === 'voice') {
    const voice = t('player.voiceMessage')
    return { title: track.senderName || voice, artist: voice }
  }
  const title = tags?.title || titleFromFileName(track.fileName) || t('player.audioFile')
  return { title, artist: tags?.artist || '' }
}

export function nextRate(rate: number): number {
  const index = RATES.findIndex((known) => Math.abs(known - rate) <= 0.01)
  return RATES[index + 1] ?? RATES[0]
}

export function seekTarget(x: number, width: number, duration: number): number {
  if (!(width > 0) || !(duration > 0)) return 0
  return Math.min(1, Math.max(0, x / width)) * duration
}

export function titleFromFileName(fileName: string | null | undefined): string {
  const name = fileName ?? ''
  const dot = name.lastIndexOf('.')
  const stem = dot > 0 && name.length - dot <= 6 ? name.slice(0, dot) : name
  return stem.replace(/[_\s]+/g, ' ').trim() || name.trim()
}

export const formatTrackTime = formatSeconds

export function formatRate(rate: number): string {
  const digits = localDigits(Math.round(rate * 100) / 100)
  return `${isFa() ? digits.replace('.', '٫') : digits}×`
}
