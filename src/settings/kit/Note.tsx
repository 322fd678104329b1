import { StyleSheet, View } from 'react-native'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'

/** Explains something between two cards. */
export function Note({ children, tone = 'muted' }: { children: string; tone?: 'muted' | 'info' }) {
  const isBox = tone === 'info'
  return (
    <View style={isBox && styles.box}>
      <AppText style={[styles.text, isBox && styles.info]}>{children}</AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  text: { ...textStyles.note, paddingHorizontal: 4, color: colors.textMuted },
  box: {
    padding: 12,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
    backgroundColor: colors.bgSecondary,
  },
  info: { paddingHorizontal: 0, color: colors.textSecondary },
})
