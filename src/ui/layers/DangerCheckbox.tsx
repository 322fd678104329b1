import { Pressable, StyleSheet, View } from 'react-native'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

interface DangerCheckboxProps {
  label: string
  hint?: string
  checked: boolean
  onToggle: () => void
}

/** Makes what a dialog asks about go further. The box stands where the sentence begins. */
export function DangerCheckbox({ label, hint, checked, onToggle }: DangerCheckboxProps) {
  return (
    <Pressable
      role="checkbox"
      aria-checked={checked}
      aria-label={label}
      onPress={onToggle}
      style={[styles.row, readingRow()]}
    >
      <View style={[styles.box, checked && styles.ticked]}>
        {checked && <Icon name="check" size={14} color={colors.textHeading} strokeWidth={3} />}
      </View>
      <View style={styles.words}>
        <AppText style={styles.label}>{label}</AppText>
        {hint && <AppText style={styles.hint}>{hint}</AppText>}
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    gap: 10,
    marginTop: 12,
    paddingVertical: 10,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: colors.bgHover,
  },
  box: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    borderWidth: 2,
    borderColor: colors.textMuted,
  },
  ticked: { borderColor: colors.danger, backgroundColor: colors.danger },
  words: { flex: 1, minWidth: 0 },
  label: { ...textStyles.body, fontFamily: fonts.medium, color: colors.textPrimary },
  hint: { ...textStyles.note, color: colors.textMuted },
})
