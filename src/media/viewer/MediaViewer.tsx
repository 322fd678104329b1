import { useLayoutEffect } from 'react'
import { type OverlayHandle, showOverlay } from '@/ui/layers/overlay'
import { useLatest } from '@/ui/useLatest'
import type { MediaItem } from '../openMediaFrom'
import { ViewerLayer } from './ViewerLayer'

const EXIT_MS = 1200

/** Shows one picture or video over the whole app. `onClose` is called as it begins to close. */
export function openMediaViewer(item: MediaItem, onClose?: () => void): OverlayHandle {
  return showOverlay((control) => <ViewerLayer item={item} control={control} />, {
    exitMs: EXIT_MS,
    covers: true,
    onClose,
  })
}

interface MediaViewerProps {
  item: MediaItem | null
  onClose: () => void
}

/** The viewer for a screen that keeps the item to show. */
export function MediaViewer({ item, onClose }: MediaViewerProps) {
  const closed = useLatest(onClose)
  // Within the frame that the press asked for it.
  useLayoutEffect(() => {
    if (!item) return
    const { close } = openMediaViewer(item, closed)
    return close
  }, [item, closed])
  return null
}
