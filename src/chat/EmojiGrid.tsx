import { memo, useCallback, useMemo } from 'react'
import { FlatList, type ListRenderItemInfo, Pressable, StyleSheet, Text, View } from 'react-native'
import { colors } from '@/ui/theme'
import { CELL_DP, rowsOf } from './emojiTextRules'

const SIDE = 8

interface EmojiGridProps {
  entries: readonly string[]
  /** Of the panel. */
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
      <View style={styles.row}>
        {item.map((emoji, place) => (
          <Cell key={place} emoji={emoji} width={cellWidth} onPick={onPick} />
        ))}
      </View>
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
      contentContainerStyle={styles.content}
    />
  )
}

interface CellProps {
  emoji: string
  width: number
  onPick: (emoji: string) => void
}

const Cell = memo(function Cell({ emoji, width, onPick }: CellProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={emoji}
      onPress={() => onPick(emoji)}
      style={({ pressed }) => [styles.cell, { width }, pressed && styles.pressed]}
    >
      <Text allowFontScaling={false} style={styles.emoji}>
        {emoji}
      </Text>
    </Pressable>
  )
})

const styles = StyleSheet.create({
  grid: { flex: 1 },
  content: { paddingTop: 4, paddingBottom: 12, paddingHorizontal: SIDE },
  row: { flexDirection: 'row', height: CELL_DP },
  cell: { height: CELL_DP, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  pressed: { backgroundColor: colors.bgTertiary },
  emoji: { fontSize: 27, lineHeight: 34 },
})
