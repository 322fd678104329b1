import { StyleSheet } from 'react-native'
import { ChangePop } from '@/chat/ChangeFade'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'

interface ComposerButtonProps {
  icon: IconName
  label: string
  onPress: () => void
  /** What the button opens is open. */
  expanded?: boolean
  disabled?: boolean
}

export function ComposerButton({ icon, label, onPress, expanded, disabled }: ComposerButtonProps) {
  return (
    <PressScale
      scaleTo={0.88}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-expanded={expanded}
      onPress={onPress}
      style={styles.button}
    >
      <ChangePop id={icon}>
        <Icon name={icon} size={21} color={expanded ? colors.accent : colors.composerIcon} />
      </ChangePop>
    </PressScale>
  )
}

const styles = StyleSheet.create({
  button: { width: 38, height: 38, alignItems: 'center', justifyContent: 'center' },
})
