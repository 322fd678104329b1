import { useCallback, useRef } from 'react'
import type { FlatList, View } from 'react-native'
import { windowBox } from '@/platform/screen/windowBox'

/**
 * For a list of which one row at a time is open. What a row at its lower end shows would lie out of sight, and
 * the one that closes above it takes it along.
 */
export function useReveal<Item>() {
  const pane = useRef<View>(null)
  const list = useRef<FlatList<Item>>(null)
  /** Begins where the list does. */
  const head = useRef<View>(null)
  const reveal = useCallback(async (row: View) => {
    if (!pane.current || !head.current) return
    const [seen, start, box] = await Promise.all([pane.current, head.current, row].map(windowBox))
    if (!seen || !start || !box) return
    const top = box.y - seen.y
    const below = top + box.height - seen.height
    // A row higher than the list shows its beginning.
    const hidden = top < 0 ? top : Math.max(0, Math.min(top, below))
    if (hidden) list.current?.scrollToOffset({ offset: seen.y - start.y + hidden })
  }, [])
  return { pane, list, head, reveal }
}
