import { StyleSheet } from 'react-native'
import { colors, textStyles } from '@/ui/theme'
import { AppText } from './AppText'

/** What is wrong with a form, until it is edited. */
export const ErrorLine = ({ text }: { text: string | null }) =>
  text && (
    <AppText accessibilityRole="alert" style={styles.text}>
      {text}
    </AppText>
  )

const styles = StyleSheet.create({
  text: { ...textStyles.note, color: colors.danger },
})
