import { Text, type TextStyle } from 'react-native'
import type { GradientTextProps } from './gradientTextTypes'

export function GradientText({ gradient, style, children }: GradientTextProps) {
  const fill = { backgroundImage: gradient, backgroundClip: 'text', color: 'transparent' } as TextStyle
  return (
    <Text accessibilityRole="header" style={[style, fill]}>
      {children}
    </Text>
  )
}
