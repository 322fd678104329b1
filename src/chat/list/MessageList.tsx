import { LegendList, type LegendListRef, type LegendListRenderItemProps } from '@legendapp/list/react-native'
import {
  createContext,
  memo,
  type ReactElement,
  use,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { ActivityIndicator, type LayoutChangeEvent, StyleSheet, View } from 'react-native'
import type { Message } from '@/messaging/messages/records'
import { duration } from '@/ui/motion'
import { colors } from '@/ui/theme'
import type { LeavingRow } from './listMemory'
import { listTouches } from './listTouches'
import type { MessageListProps } from './messageListTypes'
import { RowExit } from './RowExit'
import { RowGlide } from './RowGlide'
import { useListTravel } from './useListTravel'

/** Mean height of a message; only the first frame goes by it. */
const ROW_HEIGHT = 64
/** How far beyond the screen rows are drawn, in px. */
const DRAW_AHEAD = 500

interface RowDrawing {
  draw: MessageListProps['renderRow']
  data: Message[]
  leaving: readonly Message[]
}

/** Reaches the rows past the list, which would measure every one of them anew for each new way to draw. */
const Drawing = createContext<RowDrawing | null>(null)

const Row = memo(function Row({ message, place }: { message: Message; place: number }) {
  const drawing = use(Drawing)
  const last = useRef<ReactElement | null>(null)
  if (!drawing) return null
  const { draw, data, leaving } = drawing
  if (leaving.includes(message)) return <RowExit>{last.current}</RowExit>
  const index = data.length - 1 - place
  // The list tells new places a moment after the new rows.
  const found = data[index] === message ? index : data.indexOf(message)
  last.current = draw(message, found < 0 ? index : found)
  return last.current
})

const renderItem = ({ item, index }: LegendListRenderItemProps<Message>) => (
  <Row message={item} place={index} />
)

const NONE: LeavingRow[] = []

/** Those rows until they have left. */
function useLeaving(rows: LeavingRow[]): LeavingRow[] {
  const [gone, setGone] = useState(NONE)
  useEffect(() => {
    if (!rows.length) return
    const timer = setTimeout(() => setGone(rows), duration.base)
    return () => clearTimeout(timer)
  }, [rows])
  return gone === rows ? NONE : rows
}

/** The rows of a conversation, newest at the bottom. It keeps its place whatever comes or goes around it. */
export function MessageList({
  list,
  renderRow,
  onNearOldest,
  loadingOlder = false,
  scrollEnabled = true,
}: MessageListProps) {
  const { listRef, data, keyOf, onDistance } = list
  const leaving = useLeaving(list.leaving)
  const rows = useMemo(() => {
    const all = [...data]
    for (const { message, index } of leaving) all.splice(index, 0, message)
    return all.reverse()
  }, [data, leaving])
  const view = useRef<LegendListRef>(null)

  const oldest = useRef<string | null>(null)
  const oldestNow = data.at(-1)
  useEffect(() => {
    oldest.current = oldestNow ? keyOf(oldestNow) : null
  }, [oldestNow, keyOf])
  const keepPlace = useMemo(
    () => ({
      data: true,
      size: true,
      // The row that was the oldest may lose its day to one before it, and must not push the others up then.
      shouldRestorePosition(row: Message) {
        if (keyOf(row) !== oldest.current) return true
        const { start = 0, end = 0 } = view.current?.getState() ?? {}
        return start === end
      },
    }),
    [keyOf],
  )

  const travel = useListTravel(view, listRef, list.atBottom)
  const drawing = useMemo(
    () => ({ draw: renderRow, data, leaving: leaving.map((row) => row.message) }),
    [renderRow, data, leaving],
  )
  // The events' own sizes count rows that still rise from below the end.
  const tellDistance = useCallback(() => {
    if (view.current) onDistance(view.current.getState().distanceFromEnd)
  }, [onDistance])
  const onLayout = (event: LayoutChangeEvent) => {
    travel.onLayout(event)
    tellDistance()
  }

  return (
    <Drawing value={drawing}>
      <RowGlide view={view} rows={rows} settled={list.settled}>
        <LegendList
          ref={view}
          style={styles.list}
          contentContainerStyle={styles.content}
          data={rows}
          renderItem={renderItem}
          keyExtractor={keyOf}
          recycleItems={false}
          estimatedItemSize={ROW_HEIGHT}
          drawDistance={DRAW_AHEAD}
          alignItemsAtEnd
          initialScrollAtEnd
          maintainScrollAtEnd
          maintainVisibleContentPosition={keepPlace}
          onStartReached={onNearOldest}
          onStartReachedThreshold={0.4}
          onScroll={tellDistance}
          onLayout={onLayout}
          {...listTouches(scrollEnabled)}
          ListHeaderComponent={
            // Always as high, so that the spinner moves no row.
            <View style={styles.oldestEnd}>
              {loadingOlder && <ActivityIndicator color={colors.accent} />}
            </View>
          }
        />
      </RowGlide>
    </Drawing>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 8 },
  oldestEnd: { height: 44, alignItems: 'center', justifyContent: 'center' },
})
