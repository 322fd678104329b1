import type { GifItem } from '@/core/protocol'
import { clip, encodePart, singleSpaced } from '@/core/textCut'
import { parseJson } from '@/core/unknownValues'
import { isGifId } from '@/messaging/messages/gifRules'

export const GIF_RECENT_MAX = 36
const MAX_QUERY = 50

const textOf = (value: unknown, length: number) => (typeof value === 'string' ? clip(value, length) : '')

export const sizeOf = (value: unknown) => {
  const size = Number(value)
  return Number.isFinite(size) && size > 0 ? size : 0
}

function readGif(value: unknown): GifItem | null {
  const item: Partial<Record<keyof GifItem, unknown>> = Object(value)
  if (!isGifId(item.id)) return null
  return {
    id: item.id,
    kind: item.kind === 'sticker' ? 'sticker' : 'gif',
    title: textOf(item.title, 140),
    by: textOf(item.by, 60),
    w: sizeOf(item.w),
    h: sizeOf(item.h),
    ...(typeof item.src === 'string' && { src: item.src }),
    video: item.video === true,
    still: typeof item.still === 'string' ? item.still : null,
  }
}

const readGifs = (value: unknown): GifItem[] =>
  Array.isArray(value) ? value.flatMap((item) => readGif(item) ?? []) : []

export function gifQuery({
  kind,
  q,
  offset,
  lang,
}: {
  kind: string
  q?: string | null
  offset: number
  lang: string
}): string {
  const words = clip(singleSpaced(q ?? ''), MAX_QUERY)
  return [
    `/gifs?kind=${kind === 'stickers' ? 'stickers' : 'gifs'}`,
    words && `&q=${encodePart(words)}`,
    offset > 0 && `&offset=${Math.floor(offset)}`,
    `&lang=${lang === 'fa' ? 'fa' : 'en'}`,
  ]
    .filter(Boolean)
    .join('')
}

export function parseGifPage(reply: unknown): { items: GifItem[]; next: number | null } {
  const { items, next }: { items?: unknown; next?: unknown } = Object(reply)
  const hasNext = typeof next === 'number' && Number.isFinite(next) && next > 0
  return { items: readGifs(items), next: hasNext ? next : null }
}

/** Why a search failed: the service offers none, too many searches, or anything else. */
export function gifErrorOf(status: number): 'off' | 'busy' | 'error' {
  if (status === 404) return 'off'
  return status === 429 ? 'busy' : 'error'
}

export function withRecentGif(list: readonly GifItem[], picked: GifItem): GifItem[] {
  return [picked, ...list.filter((item) => item.id !== picked.id)].slice(0, GIF_RECENT_MAX)
}

export function parseRecentGifs(text: string | null | undefined): GifItem[] {
  return readGifs(parseJson(text)).slice(0, GIF_RECENT_MAX)
}
