import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { beginAt, focusAt } from '@/platform/keyboard/refocus.web'
import { textFieldFocused } from '@/platform/keyboard/textFocus.web'
import { elementOf } from '@/platform/views/elementOf.web'

const STEPS: Partial<Record<string, 1 | -1>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

function stepOf({ key, shiftKey }: KeyboardEvent): 1 | -1 | undefined {
  if (key === 'Tab') return shiftKey ? -1 : 1
  return STEPS[key]
}

export function useMenuKeys(menu: RefObject<View | null>, open: boolean, page: string): void {
  useEffect(() => {
    const element = elementOf(menu.current)
    if (!open || !element) return
    const focusedBefore = document.activeElement
    const onKey = (event: KeyboardEvent) => {
      const step = stepOf(event)
      if (!step) return
      event.preventDefault()
      event.stopPropagation()
      const stops = [...element.querySelectorAll<HTMLElement>('[tabindex="0"], button:enabled')]
      const at = stops.findIndex((stop) => stop === document.activeElement)
      // The first key enters at the first row, past what stands above the rows, or at the last one.
      const first = stops.findIndex((stop) => stop.role === 'menuitem')
      const from = at < 0 ? (step > 0 ? first - 1 : stops.length) : at
      const next = (from + step + stops.length) % stops.length
      stops[next]?.focus()
    }
    // On its way down: text fields keep their keys from going up again.
    window.addEventListener('keydown', onKey, true)
    return () => {
      window.removeEventListener('keydown', onKey, true)
      const focused = document.activeElement
      if (!(focused instanceof HTMLElement) || !element.contains(focused)) return
      focused.blur()
      if (focusedBefore instanceof HTMLElement) focusAt(focusedBefore)
    }
  }, [menu, open])

  // What has opened the menu or its page must not hear the next key. A text field goes on being written in.
  useEffect(() => {
    const card = elementOf(menu.current)?.querySelector<HTMLElement>('[role=menu]')
    if (open && card && !textFieldFocused()) beginAt(card)
  }, [menu, open, page])
}
