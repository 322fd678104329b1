import type { GifChoice, GifItem, Path } from '@/core/protocol'
import type { Message } from './records'

const FILE_PATH = /^\/uploads\/gifs\/([A-Za-z0-9]{4,40})-/

export const isGifId = (id: unknown): id is string => typeof id === 'string' && /^[A-Za-z0-9]{4,40}$/.test(id)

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
  if (!isGifId(gif.id)) return {}
  return { gif: { id: gif.id, kind: gif.kind === 'sticker' ? 'sticker' : 'gif' }, gifMeta: gif }
}
