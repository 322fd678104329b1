import { useMemo, useRef } from 'react'
import { openMediaViewer } from '@/media/viewer/MediaViewer'

/** Opens a picture once the sheet that it was chosen in has gone: under a closing one it would be lost. */
export function useViewAfterSheet(): { view: (uri: string) => void; onClosed: () => void } {
  const chosen = useRef<string | null>(null)
  return useMemo(
    () => ({
      view(uri) {
        chosen.current = uri
      },
      onClosed() {
        const uri = chosen.current
        chosen.current = null
        if (uri) requestAnimationFrame(() => openMediaViewer({ uri, type: 'image' }))
      },
    }),
    [],
  )
}
