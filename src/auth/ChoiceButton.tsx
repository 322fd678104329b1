import type { ReactNode } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { ForwardMark } from '@/ui/ForwardMark'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { authColors } from './authColors'
import { authStyles, formDir } from './authStyles'

interface ChoiceButtonProps {
  icon: ReactNode
  /** "#rrggbb" */
  tint: string
  title: string
  sub: string
  onPress: () => void
}

export function ChoiceButton({ icon, tint, title, sub, onPress }: ChoiceButtonProps) {
  const direction = dirStyle(formDir())
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [styles.button, readingRow(), pressed && styles.pressed]}
    >
      <View style={[styles.icon, { backgroundColor: `${tint}1f` }]}>{icon}</View>
      <View style={authStyles.fill}>
        <Text style={[styles.title, direction]}>{title}</Text>
        <Text style={[authStyles.muted, direction]}>{sub}</Text>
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
