import { type StyleProp, StyleSheet, type TextStyle } from 'react-native'
import { colors, textStyles } from '@/ui/theme'
import { AppText } from './AppText'

interface EmptyTextProps {
  children: string
  style?: StyleProp<TextStyle>
}

/** Stands where a list has nothing to show. */
export const EmptyText = ({ children, style }: EmptyTextProps) => (
  <AppText style={[styles.text, style]}>{children}</AppText>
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
