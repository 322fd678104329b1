import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { beginAt, refocus } from '@/platform/keyboard/refocus.web'
import { elementOf } from '@/platform/views/elementOf.web'

function partsBelow(element: HTMLElement): HTMLElement[] {
  const parts: HTMLElement[] = []
  for (let level = element; level.parentElement && level !== document.body; level = level.parentElement) {
    for (let below = level.previousElementSibling; below; below = below.previousElementSibling) {
      if (below instanceof HTMLElement && !below.inert) parts.push(below)
    }
  }
  return parts
}

export function useCoverBelow(layer: RefObject<View | null>, covers: boolean): void {
  useEffect(() => {
    const element = elementOf(layer.current)
    if (!covers || !element) return
    const focusedBefore = document.activeElement
    const covered = partsBelow(element)
    for (const part of covered) part.inert = true
    beginAt(element)
    return () => {
      const hadFocus = element.contains(document.activeElement)
      for (const part of covered) part.inert = false
      if (hadFocus) refocus(focusedBefore)
    }
  }, [layer, covers])
}
