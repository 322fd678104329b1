import { type RefObject, useLayoutEffect } from 'react'
import type { View } from 'react-native'

export function useInert(view: RefObject<View | null>, inert: boolean): void {
  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement | null
    if (element) element.inert = inert
  }, [view, inert])
}
