import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { colors, textStyles } from '@/ui/theme'

interface EmptyTextProps {
  children: string
  style?: StyleProp<TextStyle>
}

/** Stands where a list has nothing to show. */
export const EmptyText = ({ children, style }: EmptyTextProps) => (
  <Text style={[styles.text, dirStyle(langDir()), style]}>{children}</Text>
)

const styles = StyleSheet.create({
  text: {
    ...textStyles.body,
    paddingVertical: 28,
    paddingHorizontal: 28,
    color: colors.textMuted,
    textAlign: 'center',
  },
})
