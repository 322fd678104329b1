import { StyleSheet } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts, textStyles } from '@/ui/theme'
import { OneLine } from './OneLine'

/** The heading of some people in a list. */
export function SectionTitle({ text }: { text: string }) {
  return (
    <OneLine accessibilityRole="header" style={[styles.title, dirStyle(langDir())]}>
      {text}
    </OneLine>
  )
}

const styles = StyleSheet.create({
  title: {
    ...textStyles.note,
    fontFamily: fonts.semibold,
    minHeight: 36,
    paddingTop: 12,
    paddingHorizontal: 16,
    color: colors.textMuted,
  },
})
