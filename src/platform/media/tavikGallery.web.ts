import type { GalleryAccess, GalleryItem, SaveProgress, TavikGalleryModule } from '@/platform/types'
import { eventHub } from '../eventHub'
import { askForFiles } from './fileDialog.web'
import { addressOf, fileAt, forgetFile } from './localFiles.web'
import { pictureSize, shrinkPicture, videoStill } from './pictureWork.web'
import { safeFileName } from './safeFileName'
import { refusedSave, SaveError } from './saveError'

const STILL_SIDE = 480
/** By then the browser has stored what it was given. */
const SAVED_MS = 60_000
/** What a tab shows without running it as a page of the app's own address. */
const SHOWN_IN_A_TAB = /^(image\/(?!svg)|video\/|audio\/|application\/pdf$|text\/plain$)/

/** A page sees no gallery but what was picked for it, newest first. */
let items: GalleryItem[] = []
/** Stills of videos, by the video's address. */
const stills = new Map<string, string>()
const { tell, on } = eventHub<{ onSaveProgress: SaveProgress }>()
let lastId = 0

async function itemOf(file: File): Promise<GalleryItem> {
  const uri = addressOf(file)
  const kind = file.type.startsWith('video/') ? 'video' : 'image'
  const video = kind === 'video' ? await videoStill(uri, STILL_SIDE) : null
  if (video) stills.set(uri, addressOf(video.still))
  const id = String(++lastId)
  const { name, type: mime, lastModified: date } = file
  return { id, uri, kind, name, mime, date, duration: video?.duration ?? 0 }
}

const partial = (added?: string[]): GalleryAccess => ({
  state: 'partial',
  images: true,
  videos: true,
  canAsk: true,
  added,
})

async function download(url: string, name: string, onProgress: (fraction: number) => void): Promise<Blob> {
  const response = await fetch(url)
  if (!response.ok || !response.body) throw refusedSave(response.status)
  const total = Number(response.headers.get('content-length'))
  let loaded = 0
  const counted = response.body.pipeThrough(
    new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(part, next) {
        loaded += part.length
        if (total > 0) onProgress(Math.min(1, loaded / total))
        next.enqueue(part)
      },
    }),
  )
  // The service may hand papers over as mere bytes.
  const type = /\.pdf$/i.test(name) ? 'application/pdf' : (response.headers.get('content-type') ?? '')
  return new Response(counted, { headers: { 'content-type': type } }).blob()
}

export const TavikGallery: TavikGalleryModule | null = {
  async save(url, id, kind, name) {
    const onProgress = (fraction: number) => tell('onSaveProgress', { id, fraction })
    const file = await download(url, name, onProgress).catch((error: unknown) => {
      throw error instanceof SaveError ? error : new SaveError('ERR_SAVE_NETWORK')
    })
    const link = document.createElement('a')
    const uri = addressOf(file)
    link.href = uri
    link.download = safeFileName(name, kind)
    link.click()
    setTimeout(forgetFile, SAVED_MS, uri)
    return { uri, mime: file.type, folder: 'Downloads' }
  },
  // Whether the browser still has its copy nobody can tell: it saves anew.
  exists: async () => false,
  async open(uri, mime) {
    if (SHOWN_IN_A_TAB.test(mime)) window.open(uri, '_blank')
    // To all else, and after a long download, when it refuses the tab, the browser leads by its own list.
    return true
  },

  async prepareImage(uri, maxSide, quality) {
    const file = await fileAt(uri)
    // Its copy would not move.
    if (file.type === 'image/gif') return { uri, changed: false, mime: file.type }
    const smaller = await shrinkPicture(file, await pictureSize(uri), maxSide, quality / 100)
    return { uri: addressOf(smaller), changed: true, mime: smaller.type }
  },

  access: async () => partial(),
  async requestAccess() {
    const files = await askForFiles({ accept: 'image/*,video/*', multiple: true })
    const added = await Promise.all(files.map(itemOf))
    items = [...added, ...items]
    return partial(added.map(({ id }) => id))
  },
  recent: async (count, offset) => items.slice(offset, offset + count),
  albums: async () => [],
  async thumb(uri, size) {
    const still = stills.get(uri)
    if (still) return still
    return addressOf(await shrinkPicture(await fileAt(uri), await pictureSize(uri), size, 0.8))
  },

  addListener: on,
}
