import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'

const CONTROLS = 'button, a, [role=button], [role=link], [role=tab]'

export function useKeepFocus(view: RefObject<View | null>): void {
  useEffect(() => {
    const element = elementOf(view.current)
    const keep = (event: MouseEvent) => {
      if (event.target instanceof Element && event.target.closest(CONTROLS)) event.preventDefault()
    }
    element?.addEventListener('mousedown', keep)
    return () => element?.removeEventListener('mousedown', keep)
  }, [view])
}
