import type { GifChoice, GifItem, Path } from '@/core/protocol'
import { clip, encodePart, singleSpaced } from '@/core/textCut'
import { parseJson } from '@/core/unknownValues'
import type { Message } from './records'

export const GIF_GAP = 6
export const GIF_RECENT_MAX = 36

const MAX_QUERY = 50
const MIN_COLUMN = 60
const MIN_CELL = 40
/** A cell's greatest height, in column widths. */
const MAX_RATIO = 2.2

const FILE_PATH = /^\/uploads\/gifs\/([A-Za-z0-9]{4,40})-/

const isId = (id: unknown): id is string => typeof id === 'string' && /^[A-Za-z0-9]{4,40}$/.test(id)

const textOf = (value: unknown, length: number) => (typeof value === 'string' ? clip(value, length) : '')

const sizeOf = (value: unknown) => {
  const size = Number(value)
  return Number.isFinite(size) && size > 0 ? size : 0
}

function readGif(value: unknown): GifItem | null {
  const item: Partial<Record<keyof GifItem, unknown>> = Object(value)
  if (!isId(item.id)) return null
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

export interface GifCell {
  it: GifItem
  x: number
  y: number
  w: number
  h: number
}

/** Columns of one width; each item goes to the shortest. */
export function gifLayout(items: readonly GifItem[], width: number): { cells: GifCell[]; height: number } {
  const columns = width < 360 ? 2 : 3
  const w = Math.max(MIN_COLUMN, (width - GIF_GAP * (columns - 1)) / columns)
  const filled = new Array<number>(columns).fill(0)
  const cells = items.map((it) => {
    const natural = Math.round((w * (sizeOf(it.h) || 1)) / (sizeOf(it.w) || 1))
    const h = Math.max(MIN_CELL, Math.min(natural, w * MAX_RATIO))
    const y = Math.min(...filled)
    const column = filled.indexOf(y)
    filled[column] = y + h + GIF_GAP
    return { it, x: column * (w + GIF_GAP), y, w, h }
  })
  return { cells, height: Math.max(...filled) }
}

export const gifFileUrl = (id: string): Path => `/uploads/gifs/${id}-fw.gif`

/** What the local bubble shows until the service has its own copy. */
type GifMeta = Partial<GifItem> & { pending?: true }

export function gifSendData(item: GifItem): {
  gif: GifChoice
  fileUrl: Path
  fileName: string
  gifMeta: GifMeta
} {
  const { id, kind, w, h, title, by, still } = item
  return {
    gif: { id, kind },
    fileUrl: gifFileUrl(id),
    fileName: kind === 'sticker' ? 'sticker.gif' : 'giphy.gif',
    gifMeta: { id, kind, w, h, title: title || '', by: by || '', still: still || null, pending: true },
  }
}

/** The GIF of a message, to forward it or send it again; nothing for a plain picture. */
export function gifForwardOf(message: Pick<Message, 'meta' | 'fileUrl'>): {
  gif?: GifChoice
  gifMeta?: GifMeta
} {
  const held = message.meta?.gif
  const gif: GifMeta =
    held && typeof held === 'object' ? held : { id: FILE_PATH.exec(message.fileUrl ?? '')?.[1] }
  if (!isId(gif.id)) return {}
  return { gif: { id: gif.id, kind: gif.kind === 'sticker' ? 'sticker' : 'gif' }, gifMeta: gif }
}

export function withRecentGif(list: readonly GifItem[], picked: GifItem): GifItem[] {
  return [picked, ...list.filter((item) => item.id !== picked.id)].slice(0, GIF_RECENT_MAX)
}

export function parseRecentGifs(text: string | null | undefined): GifItem[] {
  return readGifs(parseJson(text)).slice(0, GIF_RECENT_MAX)
}
