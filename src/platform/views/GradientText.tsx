import MaskedView from '@react-native-masked-view/masked-view'
import { Text, View } from 'react-native'
import { gradientFill } from './gradient'
import type { GradientTextProps } from './gradientTextTypes'

/** A line of text filled with a gradient. */
export function GradientText({ gradient, style, children }: GradientTextProps) {
  const text = (
    <Text accessibilityRole="header" style={style}>
      {children}
    </Text>
  )
  return (
    <MaskedView maskElement={text}>
      <View style={gradientFill(gradient)}>
        <Text aria-hidden style={[style, { opacity: 0 }]}>
          {children}
        </Text>
      </View>
    </MaskedView>
  )
}
