import { StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, fonts, textStyles } from '@/ui/theme'

/** Over a field in the cards of settings. */
export const Label = ({ children }: { children: string }) => (
  <Text style={[styles.label, dirStyle(langDir())]}>{children}</Text>
)

const styles = StyleSheet.create({
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
