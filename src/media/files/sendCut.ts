import { sessionGuard } from '@/core/session/sessionGuard'
import { mediaPicker } from '@/platform/media/mediaPicker'
import { removeCopy } from '@/platform/media/tempCopy'
import type { UploadSource } from './uploads'

const QUALITY = 0.9

/** Sends up a picture chosen for a fixed place; null when the user went back, or is another one by now. */
export async function sendCut<Result>(
  aspect: readonly [number, number],
  name: string,
  send: (picture: UploadSource) => Promise<Result>,
): Promise<Result | null> {
  const isCurrent = sessionGuard()
  const picture = await mediaPicker.cut(QUALITY, aspect)
  if (!picture) return null
  const { uri } = picture
  try {
    if (!isCurrent()) return null
    return await send({
      uri,
      name: picture.name || `${name}-${Date.now()}.jpg`,
      mimeType: picture.mimeType || 'image/jpeg',
    })
  } finally {
    removeCopy(uri)
  }
}
