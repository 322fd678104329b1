import { StyleSheet, View } from 'react-native'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'

interface ComposerNoteProps {
  text: string
  icon?: IconName
  /** What the system covers below, in px. */
  bottomInset: number
}

/** Stands in the composer's place and says why nobody can write. */
export function ComposerNote({ text, icon, bottomInset }: ComposerNoteProps) {
  return (
    <View testID="composer-note" style={[styles.note, readingRow(), { marginBottom: 10 + bottomInset }]}>
      {icon && <Icon name={icon} size={14} color={colors.textSecondary} />}
      <AppText style={styles.text}>{text}</AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  note: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    marginTop: 6,
    marginHorizontal: 10,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 16,
    backgroundColor: colors.composerBg,
  },
  text: { ...textStyles.note, flexShrink: 1, color: colors.textSecondary, textAlign: 'center' },
})
