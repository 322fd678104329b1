import { useFocusEffect } from 'expo-router'
import { useCallback, useEffect, useRef } from 'react'
import { useLatest } from '@/ui/useLatest'
import type { OverlayHandle } from './overlay'

/**
 * Opens an overlay that belongs to its screen: while another screen lies above, a call's for one, it waits
 * unseen with all that was done in it. Show it with `keepOnRouteChange`.
 */
export function useScreenOverlay(show: () => OverlayHandle): () => void {
  const overlay = useRef<OverlayHandle | null>(null)
  useFocusEffect(
    useCallback(() => {
      overlay.current?.setHidden(false)
      return () => overlay.current?.setHidden(true)
    }, []),
  )
  useEffect(() => () => overlay.current?.close(), [])
  return useLatest(() => {
    overlay.current = show()
  })
}
