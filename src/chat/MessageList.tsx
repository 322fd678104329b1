import { LegendList, type LegendListRef, type LegendListRenderItemProps } from '@legendapp/list/react-native'
import { useCallback, useImperativeHandle, useMemo, useRef } from 'react'
import {
  ActivityIndicator,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native'
import type { Message } from '@/messaging/records'
import { colors } from '@/ui/theme'
import type { MessageListProps } from './messageListTypes'

/** Mean height of a message; only the first frame goes by it. */
const ROW_HEIGHT = 64
/** How far beyond the screen rows are drawn, in px. */
const DRAW_AHEAD = 500
const KEEP_PLACE = { data: true, size: true }

/** The rows of a conversation, newest at the bottom. It keeps its place whatever comes or goes around it. */
export function MessageList({
  list,
  renderRow,
  onNearOldest,
  loadingOlder = false,
  scrollEnabled = true,
}: MessageListProps) {
  const { listRef, data, keyOf, onDistance } = list
  const rows = useMemo(() => data.toReversed(), [data])
  const view = useRef<LegendListRef>(null)

  useImperativeHandle(
    listRef,
    () => ({
      toNewest: () => void view.current?.scrollToEnd({ animated: true }),
      toRow: (key) => void view.current?.scrollToKey({ key, viewPosition: 0.5, animated: true }),
    }),
    [],
  )

  const renderItem = useCallback(
    ({ item, index, data: shown }: LegendListRenderItemProps<Message>) =>
      renderRow(item, shown.length - 1 - index),
    [renderRow],
  )
  const onScroll = useCallback(
    ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentSize, contentOffset, layoutMeasurement } = nativeEvent
      onDistance(contentSize.height - contentOffset.y - layoutMeasurement.height)
    },
    [onDistance],
  )

  return (
    <LegendList
      ref={view}
      style={styles.list}
      data={rows}
      renderItem={renderItem}
      extraData={renderRow}
      keyExtractor={keyOf}
      recycleItems={false}
      estimatedItemSize={ROW_HEIGHT}
      drawDistance={DRAW_AHEAD}
      alignItemsAtEnd
      initialScrollAtEnd
      maintainScrollAtEnd
      maintainVisibleContentPosition={KEEP_PLACE}
      onStartReached={onNearOldest}
      onStartReachedThreshold={0.4}
      onScroll={onScroll}
      scrollEnabled={scrollEnabled}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={
        // Always as high, so that the spinner moves no row.
        <View style={styles.oldestEnd}>{loadingOlder && <ActivityIndicator color={colors.accent} />}</View>
      }
    />
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  oldestEnd: { height: 44, alignItems: 'center', justifyContent: 'center' },
})
