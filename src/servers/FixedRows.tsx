import { LegendList, type LegendListRef, type LegendListRenderItemProps } from '@legendapp/list/react-native'
import { type ReactElement, useCallback, useMemo } from 'react'
import { type RefreshControlProps, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { fastListProps } from '@/platform/views/fastListProps'
import { useTopOfFound } from '@/ui/useTopOfFound'

/** How far beyond the screen rows are drawn, in px. */
const DRAW_AHEAD = 400

interface FixedRowsProps<Row> {
  rows: readonly Row[]
  /** What is searched for, in a list that can be searched. */
  typed?: string
  keyOf: (row: Row) => string
  heightOf: (row: Row) => number
  /** Rows of one kind are drawn by the same component. */
  kindOf: (row: Row) => string
  /** What it draws must not remember the row before: a row that leaves the screen lends its place to the next. */
  renderRow: (row: Row) => ReactElement
  header?: ReactElement
  /** In place of rows when there are none. */
  empty?: ReactElement
  refreshControl?: ReactElement<RefreshControlProps>
  contentStyle?: StyleProp<ViewStyle>
}

/** A list of any length whose rows have known heights: only those near the screen are drawn. */
export function FixedRows<Row>(props: FixedRowsProps<Row>) {
  const { rows, typed = '', keyOf, heightOf, kindOf, renderRow } = props
  const { header, empty, refreshControl, contentStyle } = props
  const list = useTopOfFound<LegendListRef>(typed)
  const renderItem = useCallback(({ item }: LegendListRenderItemProps<Row>) => renderRow(item), [renderRow])
  // At its beginning a list shows what comes there.
  const keepPlace = useMemo(
    () => ({ data: true, shouldRestorePosition: () => (list.current?.getState().scroll ?? 0) > 0 }),
    [list],
  )
  return (
    <LegendList
      ref={list}
      style={styles.list}
      contentContainerStyle={contentStyle}
      data={rows}
      renderItem={renderItem}
      keyExtractor={keyOf}
      getFixedItemSize={heightOf}
      drawDistance={DRAW_AHEAD}
      getItemType={kindOf}
      recycleItems
      // What is found is seen from its beginning.
      maintainVisibleContentPosition={typed ? undefined : keepPlace}
      {...fastListProps({ keyboardShouldPersistTaps: 'handled' })}
      ListHeaderComponent={header}
      // In a browser the list lays its content out as lines of text.
      ListEmptyComponent={empty && <View>{empty}</View>}
      refreshControl={refreshControl}
    />
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
})
