import { StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, textStyles } from '@/ui/theme'

/** What is wrong with a form, until it is edited. */
export const ErrorLine = ({ text }: { text: string | null }) =>
  text && (
    <Text accessibilityRole="alert" style={[styles.text, dirStyle(langDir())]}>
      {text}
    </Text>
  )

const styles = StyleSheet.create({
  text: { ...textStyles.note, color: colors.danger },
})
