import { Pressable, type PressableProps, type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import { DANGER_RIPPLE, pressedBg, ROW_RIPPLE } from './rowFeedback'

interface PressRowProps extends Omit<PressableProps, 'style'> {
  danger?: boolean
  style?: StyleProp<ViewStyle>
}

/** A row that shows when it is pressed: by a ripple on the phone, by its background in a browser. */
export function PressRow({ danger, style, ...rest }: PressRowProps) {
  const ripple = danger ? DANGER_RIPPLE : ROW_RIPPLE
  return (
    <Pressable
      android_ripple={ripple}
      style={({ pressed }) => [styles.row, style, { backgroundColor: pressedBg(pressed, ripple.color) }]}
      {...rest}
    />
  )
}

const styles = StyleSheet.create({
  // Inside: the cards around rows cut off what reaches beyond them, and the keyboard's place with it.
  row: { outlineOffset: -2 },
})
