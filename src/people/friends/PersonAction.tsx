import { StyleSheet } from 'react-native'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { colors } from '@/ui/theme'

const LOOKS = {
  plain: { ground: colors.bgTertiary, ink: colors.textPrimary },
  accent: { ground: colors.accentSoft, ink: colors.accent },
  danger: { ground: colors.dangerSoft, ink: colors.danger },
} as const

interface PersonActionProps {
  icon: IconName
  label: string
  look?: keyof typeof LOOKS
  onPress: () => void
}

/** What can be done with somebody, at the end of their row. */
export function PersonAction({ icon, label, look = 'plain', onPress }: PersonActionProps) {
  const { ground, ink } = LOOKS[look]
  return (
    <IconButton
      icon={icon}
      label={label}
      size={18}
      color={ink}
      hitSlop={4}
      onPress={onPress}
      style={[styles.button, { backgroundColor: ground }]}
    />
  )
}

const styles = StyleSheet.create({
  button: { width: 38, height: 38, borderRadius: 19 },
})
