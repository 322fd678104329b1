import { useCallback } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { useLatest } from '@/ui/useLatest'
import type { Size } from './size'

/**
 * Lets an element be measured now and whenever its size changes, before the browser paints: the renderer's
 * own layout events come some frames later.
 */
export function whenSized(element: HTMLElement, measure: () => void): () => void {
  measure()
  const observer = new ResizeObserver(measure)
  observer.observe(element)
  return () => observer.disconnect()
}

/** Props for a view whose size is wanted, now and whenever it changes. */
export function useMeasured(measured: (size: Size) => void) {
  const tell = useLatest(measured)
  const ref = useCallback(
    (view: View | null) => {
      const element = elementOf(view)
      if (!element) return
      return whenSized(element, () => tell({ width: element.offsetWidth, height: element.offsetHeight }))
    },
    [tell],
  )
  return { ref }
}
