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

export interface UploadBatch {
  /** As ordered; null where an item failed. */
  results: (UploadResult | null)[]
  /** The first failure. */
  error: unknown
}

const UPLOADS_AT_ONCE = 2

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

/** A picture is made smaller first; one that cannot be goes up as it is. */
async function ready({ uri, kind, name, mime }: PickedMedia): Promise<UploadSource> {
  if (kind === 'image' && TavikGallery) {
    try {
      const image = await TavikGallery.prepareImage(uri, SEND_MAX_SIDE, SEND_QUALITY)
      return {
        uri: image.uri,
        name: image.changed ? sentImageName(name, image.mime) : name,
        mimeType: image.mime,
      }
    } catch {
      // As picked.
    }
  }
  return { uri, name, mimeType: mime }
}

/** Never rejects. When the session ends meanwhile, the rest stays here. */
export async function uploadPicked(
  items: readonly PickedMedia[],
  onProgress: OnProgress,
): Promise<UploadBatch> {
  const isCurrent = sessionGuard()
  const fractions = items.map(() => 0)
  const results = items.map((): UploadResult | null => null)
  let error: unknown = null
  const advance = (index: number, fraction: number) => {
    fractions[index] = fraction
    onProgress(fractions.reduce((sum, one) => sum + one, 0) / items.length)
  }

  const queue = items.entries()
  const worker = async () => {
    for (const [index, item] of queue) {
      const source = isCurrent() ? await ready(item) : item
      try {
        if (isCurrent()) {
          results[index] = await uploadForMessage(source, (fraction) => advance(index, fraction))
        }
      } catch (failure) {
        error ??= failure
      }
      if (source.uri !== item.uri) removeCopy(source.uri)
      if (item.isCopy) removeCopy(item.uri)
      advance(index, 1)
    }
  }
  await Promise.all(Array.from({ length: UPLOADS_AT_ONCE }, worker))
  return { results, error }
}
