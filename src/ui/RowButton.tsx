import { ActivityIndicator, StyleSheet } from 'react-native'
import { AppText } from '@/ui/text/AppText'
import { PressScale } from './motion/PressScale'
import { oncePressed } from './oncePressed'
import { colors, fonts, textStyles } from './theme'

const LOOKS = {
  accent: { ground: colors.accentSoft, ink: colors.accent },
  quiet: { ground: colors.bgTertiary, ink: colors.textPrimary },
  danger: { ground: colors.dangerSoft, ink: colors.danger },
} as const

interface RowButtonProps {
  text: string
  /** For screen readers, where the text alone says too little. */
  label?: string
  look?: keyof typeof LOOKS
  busy?: boolean
  disabled?: boolean
  onPress: () => void
}

/** The small button at the end of a row. */
export function RowButton({
  text,
  label,
  look = 'accent',
  busy = false,
  disabled = busy,
  onPress,
}: RowButtonProps) {
  const { ground, ink } = LOOKS[look]
  return (
    <PressScale
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={oncePressed(onPress)}
      style={[styles.button, { backgroundColor: ground }, disabled && !busy && styles.waiting]}
    >
      {/* Keeps its width while it waits. */}
      <AppText maxFontSizeMultiplier={1.2} style={[styles.text, { color: ink }, busy && styles.hidden]}>
        {text}
      </AppText>
      {busy && <ActivityIndicator size="small" color={ink} style={StyleSheet.absoluteFill} />}
    </PressScale>
  )
}

const styles = StyleSheet.create({
  button: { minHeight: 34, justifyContent: 'center', paddingHorizontal: 12, borderRadius: 10 },
  waiting: { opacity: 0.5 },
  text: { ...textStyles.note, fontFamily: fonts.medium, textAlign: 'center' },
  hidden: { opacity: 0 },
})
