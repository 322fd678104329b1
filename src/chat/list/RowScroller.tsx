import {
  type LegendListRef,
  type LegendListRenderItemProps,
  useSyncLayout,
} from '@legendapp/list/react-native'
import { useCallback, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { pause } from '@/core/pause'
import type { Message } from '@/messaging/messages/records'
import { fastListProps } from '@/platform/views/fastListProps'
import { ListView } from './ListView'
import type { RowScrollerProps, TopRow } from './rowScrollerTypes'

/** Mean height of a message; only the first frame goes by it. */
const ROW_HEIGHT = 64
/** How far beyond the screen rows are drawn, in px. */
const DRAW_AHEAD = 500
/** The first frame has only what is seen; the rest comes right after it. */
const FIRST_AHEAD = 1

/** The rows of a turned window get their new heights bit by bit; pauses between the looks at them. */
const REMEASURED_MS = [0, 100, 300]

/** Called in a layout effect of a row, measures it before it is painted; else its new height comes a frame late. */
export const useMeasureRow = useSyncLayout

/** A row that has no room begins at the top. `scrollToKey` takes this as well, though its type does not say so. */
const IN_THE_MIDDLE = { viewPosition: 0.5, viewPositionFallback: 'start' } as const

/** What comes on the way down makes it longer. */
const LEGS_MAX = 3
/** After that a wheel that still turned has moved the list. */
const WHEEL_MS = 250

/**
 * On an animated way to its last row the list makes up for all heights that change before it: in a browser it may
 * never arrive, and on a phone it goes on past the row. On a way to a mere place it does neither.
 */
async function glideToEnd(list: LegendListRef): Promise<void> {
  // A wheel's scroll that still runs would mix with it.
  await list.scrollToOffset({ offset: list.getState().scroll, animated: false })
  for (let leg = 0; leg < LEGS_MAX; leg += 1) {
    const { contentLength, scrollLength } = list.getState()
    const goal = contentLength - scrollLength
    await list.scrollToOffset({ offset: goal, animated: true })
    const { scroll, distanceFromEnd } = list.getState()
    if (distanceFromEnd < 1) break
    if (scroll >= goal - 1) continue
    // The user has stopped it, unless a wheel still turns the same way.
    await pause(WHEEL_MS)
    if (list.getState().scroll <= scroll) return
  }
  await list.scrollToEnd({ animated: false })
}

/**
 * Scrolls through thousands of rows, from their newest end. All that is known here of the list library and
 * of its inner state stands in this file and in `ListView`.
 */
export function RowScroller({
  ref,
  rows,
  keyOf,
  renderRow,
  oldestEnd,
  onNearOldest,
  onScroll,
  onDrag,
  onLayout,
  onRowHeight,
  scrollEnabled,
  settled,
  atBottom,
}: RowScrollerProps) {
  const view = useRef<LegendListRef>(null)
  const [ahead, setAhead] = useState(FIRST_AHEAD)
  // A page that joins a few waiting messages within the first frame would leave the list at its oldest end.
  const [first] = useState(rows)
  const data = ahead === FIRST_AHEAD ? first : rows
  // Told before the first frame is painted, which would have to wait for the rows out of sight.
  const drawAhead = useCallback(() => {
    requestAnimationFrame(() => setTimeout(() => setAhead(DRAW_AHEAD)))
  }, [])
  useEffect(() => {
    if (ahead !== DRAW_AHEAD) return
    // A greater distance draws nothing by itself until the next scroll; this makes the list reckon anew.
    view.current?.reportContentInset()
    // Where none of the first rows is left, the list does not find its end by itself.
    void view.current?.scrollToEnd({ animated: false })
  }, [ahead])
  /** The row that was the oldest may lose its day to one before it, and must not push the others up then. */
  const oldest = useRef<string[]>([])
  useEffect(() => {
    oldest.current = rows.slice(0, 2).map(keyOf)
  }, [rows, keyOf])
  const leapToRow = useCallback(async ({ key, above, height }: TopRow) => {
    const list = view.current
    // Of a row that is cut the same share stays hidden: its lines break anew.
    const share = above > 0 ? (list?.getState().sizes.get(key) ?? height) / height : 1
    await list?.scrollToKey({ key, viewOffset: -above * share, animated: false })
  }, [])
  useImperativeHandle(
    ref,
    () => ({
      place() {
        const state = view.current?.getState()
        return state ? { top: state.scroll, height: state.scrollLength, length: state.contentLength } : null
      },
      distanceFromEnd() {
        const state = view.current?.getState()
        return !state || state.isFollowingEnd ? 0 : state.distanceFromEnd
      },
      followsEnd: () => view.current?.getState().isFollowingEnd ?? true,
      topOf: (key) => view.current?.getState().positionByKey(key),
      topRow() {
        const list = view.current
        const first = list?.anchorVisibleContent({ hold: false })
        const [oldestKey, nextKey] = oldest.current
        const row =
          first?.key === oldestKey && nextKey
            ? list?.anchorVisibleContent({ key: nextKey, hold: false })
            : first
        const size = row && list?.getState().sizes.get(row.key)
        return size ? { key: row.key, above: row.offset, height: size } : null
      },
      leapToRow,
      async keep(place) {
        // The rows that come into sight get their heights later, and so do those above it, for which the list
        // does not always make up.
        for (const wait of REMEASURED_MS) {
          await pause(wait)
          if (place === 'end') {
            await view.current?.scrollToEnd({ animated: false })
          } else {
            await leapToRow(place)
            view.current?.anchorVisibleContent({ key: place.key })
          }
        }
      },
      leapTo: async (offset) => view.current?.scrollToOffset({ offset, animated: false }),
      async toEnd(animated) {
        const list = view.current
        if (list) await (animated ? glideToEnd(list) : list.scrollToEnd({ animated }))
      },
      async toRow(key) {
        await view.current?.scrollToKey({ key, animated: true, ...IN_THE_MIDDLE })
        // On a slow device the rows around it get their heights only now.
        view.current?.anchorVisibleContent({ key })
      },
      rowElements() {
        const state = view.current?.getState()
        const row: HTMLElement | null | undefined = state?.elementAtIndex(state.startBuffered)
        return row?.parentElement ?? null
      },
    }),
    [leapToRow],
  )

  const keepPlace = useMemo(
    () => ({
      data: true,
      size: true,
      shouldRestorePosition(row: Message) {
        if (keyOf(row) !== oldest.current[0]) return true
        const { start = 0, end = 0 } = view.current?.getState() ?? {}
        return start === end
      },
    }),
    [keyOf],
  )
  const renderItem = useCallback(
    ({ item, index }: LegendListRenderItemProps<Message>) => renderRow(item, index),
    [renderRow],
  )
  return (
    <ListView
      ref={view}
      style={styles.list}
      contentContainerStyle={styles.content}
      data={data}
      glides={settled}
      follows={{ dataChange: true, itemLayout: true, layout: atBottom }}
      renderItem={renderItem}
      keyExtractor={keyOf}
      recycleItems={false}
      estimatedItemSize={ROW_HEIGHT}
      drawDistance={ahead}
      onLoad={drawAhead}
      alignItemsAtEnd
      initialScrollAtEnd
      maintainVisibleContentPosition={keepPlace}
      onStartReached={onNearOldest}
      onStartReachedThreshold={0.4}
      onScroll={onScroll}
      onLayout={onLayout}
      onItemSizeChanged={onRowHeight}
      {...fastListProps({
        scrollEnabled,
        onScrollBeginDrag: onDrag,
        keyboardDismissMode: 'on-drag',
        keyboardShouldPersistTaps: 'handled',
      })}
      ListHeaderComponent={oldestEnd}
    />
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 8 },
})
