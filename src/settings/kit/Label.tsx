import { StyleSheet } from 'react-native'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

/** Over a field in the cards of settings. */
export const Label = ({ children }: { children: string }) => (
  <AppText style={styles.label}>{children}</AppText>
)

const styles = StyleSheet.create({
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
