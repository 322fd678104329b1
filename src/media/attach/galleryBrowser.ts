import { createStore, type StoreApi } from 'zustand/vanilla'
import { GALLERY_PAGE, toggleSelected } from '@/media/files/galleryRules'
import { pickedName } from '@/media/files/mediaNameRules'
import type { PickedMedia } from '@/media/files/pickers'
import type { GalleryAccess, GalleryAlbum, GalleryItem, TavikGalleryModule } from '@/platform/types'

export interface GalleryState {
  /** null until the phone has answered. */
  access: GalleryAccess | null
  /** Newest first. */
  items: GalleryItem[]
  /** A first page is on its way. */
  loading: boolean
  failed: boolean
  /** null for all photos and videos. */
  albumId: string | null
  albums: GalleryAlbum[] | null
  /** Ids in the order of choosing. */
  selected: string[]
}

interface GalleryBrowser extends Omit<StoreApi<GalleryState>, 'setState'> {
  checkAccess: (asking?: boolean) => Promise<void>
  /** The user is back from another app, where the gallery may have changed. */
  comeBack: () => Promise<void>
  loadMore: () => void
  loadAlbums: () => Promise<void>
  openAlbum: (id: string | null) => void
  /** false when no more can be chosen. */
  toggle: (item: GalleryItem) => boolean
  /** What was chosen, in its order and from whatever album. */
  chosen: () => PickedMedia[]
}

const UNAVAILABLE: GalleryAccess = { state: 'unavailable', images: false, videos: false, canAsk: false }

export const isGranted = (access: GalleryAccess | null): boolean =>
  access?.state === 'all' || access?.state === 'partial'

/** The phone's gallery, as one opening of the attach panel knows it. `onFull`: no more can be chosen. */
export function createGalleryBrowser(
  gallery: TavikGalleryModule | null,
  onFull?: () => void,
): GalleryBrowser {
  const { setState, ...store } = createStore<GalleryState>(() => ({
    access: null,
    items: [],
    loading: false,
    failed: false,
    albumId: null,
    albums: null,
    selected: [],
  }))
  const { getState } = store
  const seen = new Map<string, GalleryItem>()
  let generation = 0
  let running = false
  let ended = false

  async function loadPage(reset: boolean): Promise<void> {
    if (!gallery || (!reset && (running || ended))) return
    if (reset) {
      generation += 1
      ended = false
      setState({ loading: true })
    }
    running = true
    const noted = generation
    const { items, albumId } = getState()
    const offset = reset ? 0 : items.length
    const page = await gallery.recent(GALLERY_PAGE, offset, albumId).catch(() => null)
    if (noted !== generation) return
    running = false
    if (page) {
      ended = page.length < GALLERY_PAGE
      const known = new Set(reset ? [] : items.map(({ id }) => id))
      const fresh = page.filter(({ id }) => !known.has(id))
      setState({ items: reset ? fresh : [...items, ...fresh], failed: false, loading: false })
    } else setState({ failed: true, loading: false })
  }

  /** true when nothing has changed. */
  async function check(asking: boolean): Promise<boolean> {
    const answer = gallery && (await (asking ? gallery.requestAccess() : gallery.access()).catch(() => null))
    const access = answer ?? UNAVAILABLE
    const before = getState().access
    setState({ access })
    if (!isGranted(access)) return false
    if (before?.state === access.state && !(asking && answer)) return true
    await loadPage(true)
    for (const id of access.added ?? []) {
      const item = getState().items.find((other) => other.id === id)
      if (item && !getState().selected.includes(id) && !toggle(item)) break
    }
    return false
  }

  function toggle(item: GalleryItem): boolean {
    const { selected, full } = toggleSelected(getState().selected, item.id)
    if (full) {
      onFull?.()
      return false
    }
    seen.set(item.id, item)
    setState({ selected })
    return true
  }

  return {
    ...store,
    toggle,
    checkAccess: async (asking = false) => void (await check(asking)),
    async comeBack() {
      if (!(await check(false)) || !gallery) return
      const { albumId } = getState()
      const newest = await gallery.recent(1, 0, albumId).catch(() => null)
      const { items, albumId: now } = getState()
      if (newest && now === albumId && newest[0]?.id !== items[0]?.id) await loadPage(true)
    },
    loadMore: () => void loadPage(false),
    async loadAlbums() {
      if (getState().albums) return
      const albums = await gallery?.albums().catch(() => null)
      setState({ albums: albums ?? [] })
    },
    openAlbum(albumId) {
      if (albumId === getState().albumId) return
      setState({ albumId })
      if (isGranted(getState().access)) void loadPage(true)
    },
    chosen: () =>
      getState().selected.flatMap((id) => {
        const item = seen.get(id)
        if (!item) return []
        const { uri, kind, name, mime, date } = item
        return { uri, kind, mime, name: pickedName(kind, name, mime, date) }
      }),
  }
}
