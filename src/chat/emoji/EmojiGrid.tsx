import { useCallback, useMemo } from 'react'
import { FlatList, type ListRenderItemInfo, StyleSheet } from 'react-native'
import { LightView } from '@/platform/views/lightViews'
import { EmojiCell } from './EmojiCell'
import { CELL_DP, rowsOf } from './emojiPanelRules'

const SIDE = 8

interface EmojiGridProps {
  entries: readonly string[]
  /** Of a whole row, with its sides. */
  width: number
  columns: number
  onPick: (emoji: string) => void
}

const rowPlace = (_: unknown, index: number) => ({ length: CELL_DP, offset: CELL_DP * index, index })

export function EmojiGrid({ entries, width, columns, onPick }: EmojiGridProps) {
  const rows = useMemo(() => rowsOf(entries, columns), [entries, columns])
  const cellWidth = Math.floor((width - 2 * SIDE) / columns)
  const renderRow = useCallback(
    ({ item }: ListRenderItemInfo<string[]>) => (
      <LightView style={styles.row}>
        {item.map((emoji, place) => (
          <EmojiCell key={place} emoji={emoji} width={cellWidth} onPick={onPick} />
        ))}
      </LightView>
    ),
    [cellWidth, onPick],
  )
  return (
    <FlatList
      data={rows}
      renderItem={renderRow}
      keyExtractor={(_, index) => String(index)}
      getItemLayout={rowPlace}
      initialNumToRender={8}
      windowSize={7}
      keyboardShouldPersistTaps="always"
      style={styles.grid}
      contentContainerStyle={[styles.content, { width }]}
    />
  )
}

const styles = StyleSheet.create({
  grid: { flex: 1 },
  content: { alignSelf: 'center', paddingTop: 4, paddingBottom: 12, paddingHorizontal: SIDE },
  row: { flexDirection: 'row', height: CELL_DP },
})
