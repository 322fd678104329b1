import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { mediaPicker } from '@/platform/media/mediaPicker'
import { TavikGallery } from '@/platform/media/tavikGallery'
import { removeCopy } from '@/platform/media/tempCopy'
import type { PickedAsset } from '@/platform/types'
import { toast } from '@/ui/toast/toast'
import { MAX_PICK, SEND_MAX_SIDE, SEND_QUALITY } from './galleryRules'
import { pickedName, sentImageName } from './mediaNameRules'
import { type OnProgress, uploadForMessage, type UploadResult, type UploadSource } from './uploads'

/** A chosen picture or video. */
export interface PickedMedia {
  uri: string
  kind: 'image' | 'video'
  name: string
  mime: string
  /** Made by the system for the app, which removes it. */
  isCopy?: boolean
}

/** As it goes up. */
export interface ReadyFile extends UploadSource {
  /** The app removes it. */
  isCopy?: boolean
}

export interface UploadBatch {
  /** As ordered; null where an item failed. */
  results: (UploadResult | null)[]
  /** The first failure. */
  error: unknown
}

/** Where pictures are shrunk before they go up, the system must not compress them too. */
const pickQuality = () => (TavikGallery ? 1 : 0.85)

function fromAssets(assets: readonly PickedAsset[]): PickedMedia[] | null {
  const now = Date.now()
  // Not every system keeps to the limit that it was given.
  if (assets.length > MAX_PICK) toast(t('gallery.max', { n: MAX_PICK }), 'ℹ️')
  const media = assets.slice(0, MAX_PICK).map(({ uri, kind, name, mimeType }, index) => {
    const mime = mimeType || (kind === 'video' ? 'video/mp4' : 'image/jpeg')
    return { uri, kind, name: pickedName(kind, name, mime, now + index), mime, isCopy: true }
  })
  return media.length > 0 ? media : null
}

/** Takes one picture or video; null when the user went back. */
export async function pickFromCamera(kind: PickedMedia['kind']): Promise<PickedMedia[] | 'denied' | null> {
  if (!(await mediaPicker.askForCamera())) return 'denied'
  return fromAssets(await mediaPicker.camera(kind, pickQuality()))
}

/** Null when the user went back. */
export async function pickFromSystem(): Promise<PickedMedia[] | null> {
  return fromAssets(await mediaPicker.library(MAX_PICK, pickQuality()))
}

/** Two at a time, with the outcomes as ordered. */
async function inPairs<Item, Outcome>(
  items: readonly Item[],
  work: (item: Item, index: number) => Promise<Outcome>,
): Promise<Outcome[]> {
  const outcomes: Outcome[] = []
  const queue = items.entries()
  const worker = async () => {
    for (const [index, item] of queue) outcomes[index] = await work(item, index)
  }
  await Promise.all([worker(), worker()])
  return outcomes
}

async function ready({ uri, kind, name, mime, isCopy }: PickedMedia): Promise<ReadyFile> {
  if (kind === 'image' && TavikGallery) {
    try {
      const image = await TavikGallery.prepareImage(uri, SEND_MAX_SIDE, SEND_QUALITY)
      const isNew = image.uri !== uri
      if (isNew && isCopy) removeCopy(uri)
      return {
        uri: image.uri,
        name: image.changed ? sentImageName(name, image.mime) : name,
        mimeType: image.mime,
        isCopy: isNew || isCopy,
      }
    } catch {
      // As picked.
    }
  }
  return { uri, name, mimeType: mime, isCopy }
}

/** Makes pictures smaller; one that cannot be goes up as it is. Never rejects. */
export const readyToSend = (items: readonly PickedMedia[]): Promise<ReadyFile[]> => inPairs(items, ready)

/** Never rejects. When the session ends meanwhile, the rest stays here. */
export async function uploadAll(
  files: readonly UploadSource[],
  onProgress: OnProgress,
): Promise<UploadBatch> {
  const isCurrent = sessionGuard()
  const fractions = files.map(() => 0)
  let error: unknown = null
  const advance = (index: number, fraction: number) => {
    fractions[index] = fraction
    onProgress(fractions.reduce((sum, one) => sum + one, 0) / files.length)
  }
  const results = await inPairs(files, async (file, index): Promise<UploadResult | null> => {
    try {
      return isCurrent() ? await uploadForMessage(file, (fraction) => advance(index, fraction)) : null
    } catch (failure) {
      error ??= failure
      return null
    } finally {
      advance(index, 1)
    }
  })
  return { results, error }
}
