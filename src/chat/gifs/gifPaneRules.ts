import type { GifItem } from '@/core/protocol'

export type PanelCategory = 'emoji' | 'stickers' | 'gifs'
export type GifKind = Exclude<PanelCategory, 'emoji'>

/** In px: this near to the end of the results the next page is fetched. */
export const GIF_MORE_PX = 300
export const GIF_MAX_ITEMS = 150

/** Topics to look through; the service searches for the English words in either language. */
export const GIF_CHIPS = [
  { id: 'funny', emoji: '😂', q: 'funny' },
  { id: 'love', emoji: '❤️', q: 'love' },
  { id: 'yes', emoji: '👍', q: 'thumbs up' },
  { id: 'sad', emoji: '😢', q: 'sad' },
  { id: 'congrats', emoji: '🎉', q: 'congratulations' },
  { id: 'hi', emoji: '👋', q: 'hello' },
  { id: 'angry', emoji: '😡', q: 'angry' },
  { id: 'birthday', emoji: '🥳', q: 'happy birthday' },
  { id: 'sleepy', emoji: '😴', q: 'sleepy' },
] as const

/** The tabs of the emoji panel; the chat or the service may take no GIFs. */
export const panelCategories = (hasGifs: boolean): PanelCategory[] =>
  hasGifs ? ['emoji', 'stickers', 'gifs'] : ['emoji']

export const gifKindOf = (category: PanelCategory): GifKind => (category === 'stickers' ? 'stickers' : 'gifs')

export const recentOfKind = (list: readonly GifItem[], kind: GifKind): GifItem[] =>
  list.filter((item) => (item.kind === 'sticker') === (kind === 'stickers'))

export function mergeGifPages(before: readonly GifItem[], more: readonly GifItem[]): GifItem[] {
  const byId = new Map<string, GifItem>()
  for (const item of [...before, ...more]) if (!byId.has(item.id)) byId.set(item.id, item)
  return [...byId.values()]
}

export const canLoadMore = (count: number, next: number | null): boolean =>
  next !== null && count < GIF_MAX_ITEMS

/** `viewport` and `content` are heights. */
export const shouldLoadMore = (offset: number, viewport: number, content: number): boolean =>
  content > 0 && content - (offset + viewport) <= GIF_MORE_PX
