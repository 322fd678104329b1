import type { Ref } from 'react'
import { type GestureResponderEvent, StyleSheet, useWindowDimensions, type View } from 'react-native'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { colors } from '@/ui/theme'

/** Below this width the buttons leave more room to the title. */
const NARROW = 350

interface HeaderButtonProps {
  icon: IconName
  label: string
  onPress: (event: GestureResponderEvent) => void
  size?: number
  /** What the button opened is open. */
  active?: boolean
  ref?: Ref<View>
}

export function HeaderButton({ icon, label, onPress, size = 20, active = false, ref }: HeaderButtonProps) {
  const isNarrow = useWindowDimensions().width < NARROW
  return (
    <IconButton
      icon={icon}
      label={label}
      size={size}
      color={active ? colors.accent : colors.textSecondary}
      ref={ref}
      hitSlop={4}
      aria-expanded={active || undefined}
      onPress={onPress}
      style={[styles.button, isNarrow && styles.narrow]}
    />
  )
}

const styles = StyleSheet.create({
  button: { width: 34, height: 40 },
  narrow: { width: 30 },
})
