import { memo } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { colors } from '@/ui/theme'
import type { EmojiCellProps } from './emojiCellTypes'
import { CELL_DP } from './emojiPanelRules'

export const EmojiCell = memo(function EmojiCell({ emoji, width, onPick }: EmojiCellProps) {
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
  cell: { height: CELL_DP, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  pressed: { backgroundColor: colors.bgTertiary },
  emoji: { fontSize: 27, lineHeight: 34 },
})
