import type { ReactNode } from 'react'
import { ActivityIndicator, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { PressScale } from '@/ui/motion/PressScale'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'

type Look = 'main' | 'quiet' | 'danger'

export interface BusyButtonProps {
  label: string
  onPress: () => void
  look?: Look
  icon?: ReactNode
  busy?: boolean
  disabled?: boolean
  style?: StyleProp<ViewStyle>
  /** For its size; the colour comes with the look. */
  labelStyle?: StyleProp<TextStyle>
}

const LOOKS: Record<Look, { ground: string; text: string }> = {
  main: { ground: colors.accent, text: colors.composerOnAccent },
  quiet: { ground: colors.bgTertiary, text: colors.textPrimary },
  danger: { ground: colors.dangerSoft, text: colors.danger },
}

/** Shows a spinner in place of its words while what it started runs. */
export function BusyButton({
  label,
  onPress,
  look = 'main',
  icon,
  busy = false,
  disabled = false,
  style,
  labelStyle,
}: BusyButtonProps) {
  const { ground, text } = LOOKS[look]
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={busy || disabled}
      onPress={onPress}
      style={[styles.button, { backgroundColor: ground }, disabled && !busy && styles.disabled, style]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={text} />
      ) : (
        <>
          {icon}
          <OneLine style={[styles.label, labelStyle, { color: text }, dirStyle(langDir())]}>{label}</OneLine>
        </>
      )}
    </PressScale>
  )
}

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 46,
    paddingHorizontal: 16,
    borderRadius: 13,
  },
  disabled: { opacity: 0.5 },
  label: { ...textStyles.label, fontFamily: fonts.semibold, flexShrink: 1 },
})
