import { useFocusEffect } from 'expo-router'
import { useCallback, useEffect, useRef } from 'react'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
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
      return () => {
        if (!overlay.current?.isOpen()) return
        // One that was open for a field in it would stay, over the screen above.
        softKeyboard.hide()
        overlay.current.setHidden(true)
      }
    }, []),
  )
  useEffect(() => () => overlay.current?.close(), [])
  return useLatest(() => {
    overlay.current = show()
  })
}
