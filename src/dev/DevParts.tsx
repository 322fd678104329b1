import type { ReactNode, Ref } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { isFa } from '@/i18n/language'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, fonts, textStyles } from '@/ui/theme'

/** Fixed texts of the developer screen, in the current language. */
export const say = (fa: string, en: string): string => (isFa() ? fa : en)

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" style={[styles.title, dirStyle(detectDirection(title))]}>
        {title}
      </Text>
      <View style={styles.items}>{children}</View>
    </View>
  )
}

interface DevButtonProps {
  testID: string
  label: string
  onPress: () => void
  ref?: Ref<View>
}

export function DevButton({ testID, label, onPress, ref }: DevButtonProps) {
  return (
    <PressScale ref={ref} testID={testID} accessibilityRole="button" onPress={onPress} style={styles.button}>
      <Text style={styles.label}>{label}</Text>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  section: { gap: 10, paddingVertical: 16, borderBottomWidth: 1, borderBottomColor: colors.borderSubtle },
  title: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textSecondary },
  items: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  button: {
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
})
