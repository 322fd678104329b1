import { sessionGuard } from '@/core/session/sessionGuard'
import { mediaPicker } from '@/platform/media/mediaPicker'
import type { UploadSource } from './uploads'

const QUALITY = 0.9

/** A picture for a fixed place; null when the user went back, or is another one by now. */
export async function pickCut(aspect: readonly [number, number], name: string): Promise<UploadSource | null> {
  const isCurrent = sessionGuard()
  const picture = await mediaPicker.cut(QUALITY, aspect)
  if (!picture || !isCurrent()) return null
  return {
    uri: picture.uri,
    name: picture.name || `${name}-${Date.now()}.jpg`,
    mimeType: picture.mimeType || 'image/jpeg',
  }
}
