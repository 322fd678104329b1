import { StyleSheet, Text } from 'react-native'
import { langDir } from '@/i18n/direction'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts } from '@/ui/theme'

/** Over a field in the cards of settings. */
export const Label = ({ children }: { children: string }) => (
  <Text style={[styles.label, textAt('left', langDir())]}>{children}</Text>
)

const styles = StyleSheet.create({
  label: { color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 13 },
})
