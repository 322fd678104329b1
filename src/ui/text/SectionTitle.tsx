import { StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts, textStyles } from '@/ui/theme'

/** The heading of some people in a list. */
export function SectionTitle({ text }: { text: string }) {
  return (
    <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, dirStyle(langDir())]}>
      {text}
    </Text>
  )
}

const styles = StyleSheet.create({
  title: {
    ...textStyles.note,
    fontFamily: fonts.semibold,
    height: 36,
    paddingTop: 12,
    paddingHorizontal: 16,
    color: colors.textMuted,
  },
})
