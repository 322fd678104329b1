import type { Ref } from 'react'
import { type GestureResponderEvent, StyleSheet, useWindowDimensions, type View } from 'react-native'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/PressScale'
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
    <PressScale
      ref={ref}
      scaleTo={0.88}
      hitSlop={4}
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-expanded={active || undefined}
      onPress={onPress}
      style={[styles.button, isNarrow && styles.narrow]}
    >
      <Icon name={icon} size={size} color={active ? colors.accent : colors.textSecondary} />
    </PressScale>
  )
}

const styles = StyleSheet.create({
  button: { width: 34, height: 40, alignItems: 'center', justifyContent: 'center' },
  narrow: { width: 30 },
})
