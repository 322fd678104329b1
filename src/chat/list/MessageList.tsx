import {
  createContext,
  memo,
  type ReactElement,
  use,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { StyleSheet, View } from 'react-native'
import type { Message } from '@/messaging/messages/records'
import { duration } from '@/ui/motion/motion'
import { SlowSpinner } from '@/ui/SlowSpinner'
import type { LeavingRow } from './listMemory'
import type { MessageListProps } from './messageListTypes'
import { RowExit } from './RowExit'
import { RowGlide } from './RowGlide'
import { RowScroller, useMeasureRow } from './RowScroller'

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
  const measure = useMeasureRow()
  const isLeaving = drawing?.leaving.includes(message) ?? false
  let drawn = last.current
  if (drawing && !isLeaving) {
    const { draw, data } = drawing
    const index = data.length - 1 - place
    // The list tells new places a moment after the new rows.
    const found = data[index] === message ? index : data.indexOf(message)
    drawn = draw(message, found < 0 ? index : found)
  }
  // An album changes with rows that are not its own.
  useLayoutEffect(() => {
    last.current = drawn
    measure()
  }, [drawn, measure])
  return isLeaving ? <RowExit>{drawn}</RowExit> : drawn
})

const drawRow = (message: Message, place: number) => <Row message={message} place={place} />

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

/**
 * The rows of a conversation, newest at the bottom. It keeps its place whatever comes or goes around it.
 *
 * `useMessageList` is what a screen holds of it. `listMemory` tells, from one state of the messages to the next,
 * which rows are new, which leave, and which one the service has only confirmed. `RowScroller` hides the list
 * library, `useListPlace` tells where it stands, and `RowGlide` lets rows glide where they would jump.
 */
export function MessageList({
  list,
  renderRow,
  onNearOldest,
  loadingOlder = false,
  scrollEnabled = true,
}: MessageListProps) {
  const { scroller, data, keyOf } = list
  const leaving = useLeaving(list.leaving)
  const rows = useMemo(() => {
    const all = [...data]
    for (const { message, index } of leaving) all.splice(index, 0, message)
    return all.reverse()
  }, [data, leaving])
  const drawing = useMemo(
    () => ({ draw: renderRow, data, leaving: leaving.map((row) => row.message) }),
    [renderRow, data, leaving],
  )
  return (
    <Drawing value={drawing}>
      <RowGlide scroller={scroller} rows={rows} settled={list.settled}>
        {rows.length > 0 && (
          <RowScroller
            ref={scroller}
            rows={rows}
            keyOf={keyOf}
            renderRow={drawRow}
            oldestEnd={
              // Always as high, so that the spinner moves no row.
              <View style={styles.oldestEnd}>{loadingOlder && <SlowSpinner />}</View>
            }
            onNearOldest={onNearOldest}
            onScroll={list.onScroll}
            onDrag={list.onDrag}
            onLayout={list.onLayout}
            onRowHeight={list.onRowHeight}
            scrollEnabled={scrollEnabled}
            settled={list.settled}
            atBottom={list.atBottom}
          />
        )}
      </RowGlide>
    </Drawing>
  )
}

const styles = StyleSheet.create({
  oldestEnd: { height: 44, alignItems: 'center', justifyContent: 'center' },
})
