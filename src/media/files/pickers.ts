import { sessionGuard } from '@/core/session/sessionGuard'
import { mediaPicker } from '@/platform/media/mediaPicker'
import { TavikGallery } from '@/platform/media/tavikGallery'
import { removeCopy } from '@/platform/media/tempCopy'
import type { PickedAsset } from '@/platform/types'
import { MAX_PICK, pickedName, SEND_MAX_SIDE, SEND_QUALITY, sentImageName } from './galleryRules'
import { type OnProgress, uploadFile, type UploadResult, type UploadSource } from './uploads'

/** A chosen picture or video. */
export interface PickedMedia {
  uri: string
  kind: 'image' | 'video'
  name: string
  mime: string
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
  const media = assets.slice(0, MAX_PICK).map(({ uri, kind, name, mimeType }, index) => {
    const mime = mimeType || (kind === 'video' ? 'video/mp4' : 'image/jpeg')
    return { uri, kind, name: pickedName(kind, name, mime, now + index), mime }
  })
  return media.length > 0 ? media : null
}

/** Takes one picture or video; null when the user went back. */
export async function pickFromCamera(): Promise<PickedMedia[] | 'denied' | null> {
  if (!(await mediaPicker.askForCamera())) return 'denied'
  return fromAssets(await mediaPicker.camera(pickQuality()))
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
      if (!isCurrent()) return
      const source = await ready(item)
      if (!isCurrent()) return
      try {
        results[index] = await uploadFile(source, (fraction) => advance(index, fraction))
      } catch (failure) {
        error ??= failure
      }
      if (source.uri !== item.uri) removeCopy(source.uri)
      advance(index, 1)
    }
  }
  await Promise.all(Array.from({ length: UPLOADS_AT_ONCE }, worker))
  return { results, error }
}
