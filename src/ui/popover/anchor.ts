import type { GestureResponderEvent, View } from 'react-native'
import type { Size } from '@/ui/size'
import type { PopoverAnchor } from './popoverPlacement'

/** The view's rectangle in the window; nothing when it is not there or has no size. */
export function measureAnchor(
  view: Pick<View, 'measureInWindow'> | null | undefined,
): Promise<({ x: number; y: number } & Size) | undefined> {
  return new Promise((resolve) => {
    if (!view) return resolve(undefined)
    view.measureInWindow((x, y, width, height) =>
      resolve(width || height ? { x, y, width, height } : undefined),
    )
  })
}

export const anchorFromEvent = ({ nativeEvent }: GestureResponderEvent): PopoverAnchor => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
})
