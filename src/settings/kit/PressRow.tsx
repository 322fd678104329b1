import type { ReactNode } from 'react'
import { Pressable, type StyleProp, type ViewStyle } from 'react-native'
import { DANGER_RIPPLE, pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'

interface PressRowProps {
  onPress: () => void
  /** For a row that is a switch. */
  checked?: boolean
  /** For screen readers, where the row says too much. */
  label?: string
  disabled?: boolean
  danger?: boolean
  style: StyleProp<ViewStyle>
  children: ReactNode
}

/** What all rows have in common that can be pressed. */
export function PressRow({ onPress, checked, label, disabled, danger, style, children }: PressRowProps) {
  const ripple = danger ? DANGER_RIPPLE : ROW_RIPPLE
  return (
    <Pressable
      accessibilityRole={checked === undefined ? 'button' : 'switch'}
      accessibilityLabel={label}
      aria-checked={checked}
      disabled={disabled}
      android_ripple={ripple}
      onPress={onPress}
      style={({ pressed }) => [style, { backgroundColor: pressedBg(pressed, ripple.color) }]}
    >
      {children}
    </Pressable>
  )
}
