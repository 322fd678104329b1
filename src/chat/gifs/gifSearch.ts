import { createStore, type StoreApi } from 'zustand'
import type { GifItem } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { getLang } from '@/i18n/langState'
import { monotonicNow } from '@/platform/device/monotonic'
import { gifErrorOf, gifQuery, parseGifPage } from './gifListRules'
import {
  canLoadMore,
  GIF_CHIPS,
  type GifKind,
  mergeGifPages,
  recentOfKind,
  shouldLoadMore,
} from './gifPaneRules'
import { useRecentGifs } from './recentGifs'

const PAUSE_MS = 3000

export type GifChipId = 'recent' | 'trending' | (typeof GIF_CHIPS)[number]['id']

interface GifSearchState {
  chip: GifChipId
  /** As it was when the chip was chosen: a grid that reorders itself makes fingers miss. */
  recent: GifItem[]
  found: GifItem[]
  next: number | null
  status: 'loading' | 'ok' | 'off' | 'busy' | 'error'
  /** A further page is on its way. */
  loadingMore: boolean
}

export interface GifSearch {
  store: StoreApi<GifSearchState>
  choose: (chip: GifChipId) => void
  /** Told where the results stand, fetches what will soon be seen. */
  look: (offset: number, viewport: number, content: number) => void
}

/** The search of one pane. An answer to an earlier question changes nothing. */
export function createGifSearch(kind: GifKind): GifSearch {
  const recentNow = () => recentOfKind(useRecentGifs.getState().list, kind)
  const recent = recentNow()
  const store = createStore<GifSearchState>(() => ({
    chip: recent.length > 0 ? 'recent' : 'trending',
    recent,
    found: [],
    next: null,
    status: 'ok',
    loadingMore: false,
  }))
  let question = 0
  let failedAt = -Infinity

  async function fetchPage(chip: GifChipId, offset: number): Promise<void> {
    const asked = question
    const q = GIF_CHIPS.find(({ id }) => id === chip)?.q
    try {
      const reply = await api.listGifs(gifQuery({ kind, q, offset, lang: getLang() }))
      if (asked !== question) return
      const { items, next } = parseGifPage(reply)
      const before = offset === 0 ? [] : store.getState().found
      store.setState({ found: mergeGifPages(before, items), next, status: 'ok', loadingMore: false })
    } catch (error) {
      if (asked !== question) return
      if (offset === 0) {
        store.setState({ status: gifErrorOf(error instanceof ApiError ? error.status : 0) })
        return
      }
      failedAt = monotonicNow()
      store.setState({ loadingMore: false })
    }
  }

  function open(chip: GifChipId): void {
    question += 1
    failedAt = -Infinity
    const fresh = { chip, found: [], next: null, loadingMore: false }
    if (chip === 'recent') {
      store.setState({ ...fresh, recent: recentNow(), status: 'ok' })
      return
    }
    store.setState({ ...fresh, status: 'loading' })
    void fetchPage(chip, 0)
  }
  if (recent.length === 0) open('trending')

  return {
    store,
    choose(chip) {
      const { chip: old, status } = store.getState()
      if (chip !== old || status === 'error' || status === 'busy') open(chip)
    },
    look(offset, viewport, content) {
      const { chip, status, loadingMore, found, next } = store.getState()
      if (chip === 'recent' || status !== 'ok' || loadingMore || !canLoadMore(found.length, next)) return
      if (monotonicNow() - failedAt < PAUSE_MS || !shouldLoadMore(offset, viewport, content)) return
      store.setState({ loadingMore: true })
      void fetchPage(chip, next ?? 0)
    },
  }
}
