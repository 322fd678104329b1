import type { GestureResponderEvent, View } from 'react-native'
import { measureAnchor } from '@/ui/popover/anchor'

/** Where on its width a view was pressed, in px; null for a press by key. */
export async function pressedAt(
  view: View | null,
  { nativeEvent }: GestureResponderEvent,
): Promise<{ x: number; width: number } | null> {
  const { pageX } = nativeEvent
  const box = await measureAnchor(view)
  return box && pageX ? { x: pageX - box.x, width: box.width } : null
}
