import { t } from '@/i18n/text'
import type { LockScreenInfo, MediaLabels } from '@/platform/types'
import { stepIndex } from './queueRules'
import { type AudioTags, type Track, trackLabels } from './trackRules'

export const SEEK_STEP_SEC = 10

const COMMANDS = ['play', 'pause', 'next', 'previous', 'stop'] as const
export type MediaCommand = (typeof COMMANDS)[number]

export function lockScreenInfo(
  track: Track,
  tags: AudioTags | undefined,
  queue: readonly Track[],
  toAddress: (path: string | null | undefined) => string | null,
): LockScreenInfo {
  const { title, artist } = trackLabels(track, tags)
  const isVoice = track.kind === 'voice'
  return {
    title,
    artist: artist || null,
    album: (!isVoice && tags?.album) || null,
    artworkUrl: isVoice ? toAddress(track.senderAvatar) : null,
    hasNext: stepIndex(queue, track.key, 1) >= 0,
  }
}

const isSame = <Record extends object>(last: Record | null, next: Record) =>
  last !== null && (Object.keys(next) as (keyof Record)[]).every((key) => last[key] === next[key])

export const sameLockScreenInfo = (last: LockScreenInfo | null, info: LockScreenInfo) => isSame(last, info)
export const sameMediaLabels = (last: MediaLabels | null, labels: MediaLabels) => isSame(last, labels)

export const mediaLabels = (): MediaLabels => ({
  channelName: t('player.channelName'),
  seekBack: t('player.seekBack', { n: SEEK_STEP_SEC }),
  seekForward: t('player.seekForward', { n: SEEK_STEP_SEC }),
})

export const asMediaCommand = (value: unknown): MediaCommand | null =>
  COMMANDS.find((command) => command === value) ?? null
