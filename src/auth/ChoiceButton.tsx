import type { ReactNode } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { ForwardMark } from '@/ui/ForwardMark'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { authColors } from './authColors'
import { authStyles } from './authStyles'

interface ChoiceButtonProps {
  icon: ReactNode
  /** "#rrggbb" */
  tint: string
  title: string
  sub: string
  onPress: () => void
}

export function ChoiceButton({ icon, tint, title, sub, onPress }: ChoiceButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [styles.button, readingRow(), pressed && styles.pressed]}
    >
      <View style={[styles.icon, { backgroundColor: `${tint}1f` }]}>{icon}</View>
      <View style={authStyles.fill}>
        <AppText style={styles.title}>{title}</AppText>
        <AppText style={authStyles.muted}>{sub}</AppText>
      </View>
      <ForwardMark />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    padding: 14,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: authColors.fieldEdge,
    backgroundColor: authColors.field,
  },
  pressed: { backgroundColor: whiteA(0.09) },
  icon: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center', borderRadius: 13 },
  title: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textPrimary },
})
