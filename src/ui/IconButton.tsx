import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import { PressScale, type PressScaleProps } from '@/ui/motion/PressScale'
import { Icon } from './Icon'
import type { IconName } from './iconPaths'

interface IconButtonProps extends Omit<PressScaleProps, 'children' | 'style'> {
  icon: IconName
  /** What a screen reader says. */
  label: string
  /** Of the icon; the button's own room comes with the style. */
  size?: number
  color?: string
  style?: StyleProp<ViewStyle>
}

/** A button that shows no words. */
export const IconButton = ({ icon, label, size, color, style, ...press }: IconButtonProps) => (
  <PressScale
    scaleTo={0.88}
    hitSlop={8}
    accessibilityRole="button"
    accessibilityLabel={label}
    {...press}
    style={[styles.button, style]}
  >
    <Icon name={icon} size={size} color={color} />
  </PressScale>
)

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center' },
})
