import type { View } from 'react-native'
import { hideView } from '@/platform/views/hideView'
import { measureAnchor } from '@/ui/popover/anchor'
import type { MediaSource } from './viewer/mediaGeometry'

/** What the media viewer shows, and the picture that it grows out of and returns to. */
export interface MediaItem {
  /** A full address, or a file on the phone. */
  uri: string
  type: 'image' | 'video'
  fileName?: string | null
  /** A file on the phone, which need not be saved. */
  local?: boolean
  from?: MediaSource | null
  /** null once the picture has gone. */
  measure?: () => Promise<MediaSource | null>
  /** Takes the picture out of its place while it flies, or it would be seen twice. */
  hide?: (hidden: boolean) => void
}

const MEASURE_MS = 120

/** The view's rectangle in the window; null when there is none, or none in time. */
export async function measureMedia(view: View | null, radius = 12): Promise<MediaSource | null> {
  const late = new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), MEASURE_MS))
  const box = await Promise.race([measureAnchor(view), late]).catch(() => undefined)
  return box && box.width > 0 && box.height > 0 ? { ...box, radius } : null
}

export async function openMediaFrom(
  view: View | null,
  item: Pick<MediaItem, 'uri' | 'type' | 'fileName' | 'local'>,
  open: ((item: MediaItem) => void) | undefined,
  radius = 12,
): Promise<void> {
  if (!open) return
  const measure = () => measureMedia(view, radius)
  open({ ...item, from: await measure(), measure, hide: (hidden) => hideView(view, hidden) })
}
