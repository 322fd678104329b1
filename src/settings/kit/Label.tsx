import { StyleSheet, Text } from 'react-native'
import { langDir } from '@/i18n/direction'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'

/** Over a field in the cards of settings. */
export const Label = ({ children }: { children: string }) => (
  <Text style={[styles.label, textAt('left', langDir())]}>{children}</Text>
)

const styles = StyleSheet.create({
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
