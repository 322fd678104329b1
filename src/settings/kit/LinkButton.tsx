import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

export function LinkButton({
  label,
  onPress,
  icon,
}: {
  label: string
  onPress: () => void
  icon?: ReactNode
}) {
  return (
    <PressScale
      accessibilityRole="button"
      scaleTo={0.95}
      pressedOpacity={0.7}
      hitSlop={8}
      onPress={onPress}
      style={[styles.button, readingRow()]}
    >
      {icon}
      <AppText style={styles.label}>{label}</AppText>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: 6 },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.accent },
})
