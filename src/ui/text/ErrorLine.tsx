import { StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts } from '@/ui/theme'

/** What is wrong with a form, until it is edited. */
export const ErrorLine = ({ text }: { text: string | null }) =>
  text && (
    <Text accessibilityRole="alert" style={[styles.text, dirStyle(langDir())]}>
      {text}
    </Text>
  )

const styles = StyleSheet.create({
  text: { color: colors.danger, fontFamily: fonts.regular, fontSize: 13.5, lineHeight: 22 },
})
