import type { LayoutChangeEvent } from 'react-native'
import type { Size } from './size'

/** Props for a view whose size is wanted, now and whenever it changes. */
export function useMeasured(measured: (size: Size) => void) {
  return { onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => measured(layout) }
}
