import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { isByKeys } from './refocus.web'
import { textFieldFocused } from './textFocus.web'

/** Whoever was led to a message by a key, from a quote or a search, goes on there. `light` lies in its row. */
export function useArriveByKeys(light: RefObject<View | null>, delayMs: number): void {
  useEffect(() => {
    // Until then what was found may still lie over the messages.
    const timer = setTimeout(() => {
      if (!isByKeys() || textFieldFocused()) return
      const row = elementOf(light.current)?.parentElement
      row?.querySelector<HTMLElement>('[role=article]')?.focus({ preventScroll: true })
    }, delayMs)
    return () => clearTimeout(timer)
  }, [light, delayMs])
}
