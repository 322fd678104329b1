import type { StyleProp, TextStyle } from 'react-native'

export interface GradientTextProps {
  /** Written as in CSS. */
  gradient: string
  style?: StyleProp<TextStyle>
  children: string
}
