import { Text } from 'react-native'
import { withCodesInOrder } from '@/i18n/direction'
import { lineGrowth } from '@/ui/theme'
import type { OneLineProps } from './oneLineTypes'

/** A text that is cut where the reader has come furthest, whatever directions it is written in. */
export const OneLine = ({ children, ...rest }: OneLineProps) => (
  <Text maxFontSizeMultiplier={lineGrowth} {...rest} numberOfLines={1}>
    {withCodesInOrder(children)}
  </Text>
)
