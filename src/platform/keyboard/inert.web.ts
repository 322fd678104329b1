import { type RefObject, useLayoutEffect } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'

export function useInert(view: RefObject<View | null>, inert: boolean): void {
  useLayoutEffect(() => {
    const element = elementOf(view.current)
    if (element) element.inert = inert
  }, [view, inert])
}
