import type { GestureResponderEvent, View } from 'react-native'
import { windowBox } from '@/platform/screen/windowBox'
import type { WindowBox } from '@/platform/screen/windowBoxTypes'
import type { PopoverAnchor } from './popoverPlacement'

/** The view's rectangle in the window; nothing when it is not there or has no size. */
export async function measureAnchor(
  view: Pick<View, 'measureInWindow'> | null | undefined,
): Promise<WindowBox | undefined> {
  const box = view && (await windowBox(view))
  return box?.width || box?.height ? box : undefined
}

export const anchorFromEvent = ({ nativeEvent }: GestureResponderEvent): PopoverAnchor => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
})
