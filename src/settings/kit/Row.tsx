import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'

export interface RowProps {
  title: string
  desc?: string
  right?: ReactNode
  onPress?: () => void
  /** The last one of a card has no line under it. */
  last?: boolean
  disabled?: boolean
  /** For a row that is a switch. */
  checked?: boolean
}

export function Row({ title, desc, right, onPress, last = false, disabled = false, checked }: RowProps) {
  const face = (
    <>
      <View style={styles.texts}>
        <AppText style={styles.title}>{title}</AppText>
        {desc !== undefined && <AppText style={styles.desc}>{desc}</AppText>}
      </View>
      {right}
    </>
  )
  return (
    <View style={[!last && styles.line, disabled && styles.disabled]}>
      {onPress ? (
        <PressRow
          accessibilityRole={checked === undefined ? 'button' : 'switch'}
          accessibilityLabel={checked === undefined ? undefined : title}
          aria-checked={checked}
          onPress={onPress}
          disabled={disabled}
          style={[styles.row, readingRow()]}
        >
          {face}
        </PressRow>
      ) : (
        <View style={[styles.row, readingRow()]}>{face}</View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  line: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.border },
  disabled: { opacity: 0.5 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  title: { ...textStyles.label, color: colors.textPrimary },
  desc: { ...textStyles.note, color: colors.textMuted },
})
