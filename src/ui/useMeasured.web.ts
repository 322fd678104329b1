import { useCallback } from 'react'
import type { Size } from './popoverPlacement'
import { useLatest } from './usePresence'

/**
 * Props for a view whose size is wanted, now and whenever it changes. Told before the browser paints: the
 * renderer's own layout events come some frames later.
 */
export function useMeasured(measured: (size: Size) => void) {
  const tell = useLatest(measured)
  const ref = useCallback(
    (view: unknown) => {
      const element = view as HTMLElement | null
      if (!element) return
      const measure = () => tell({ width: element.offsetWidth, height: element.offsetHeight })
      measure()
      const observer = new ResizeObserver(measure)
      observer.observe(element)
      return () => observer.disconnect()
    },
    [tell],
  )
  return { ref }
}
