import type { TextProps } from 'react-native'

export interface OneLineProps extends Omit<TextProps, 'children' | 'numberOfLines'> {
  children: string
}
