import { Text } from 'react-native'
import { withNumbersInOrder } from '@/i18n/direction'
import type { OneLineProps } from './oneLineTypes'

/** With a larger font than that, a row would show the beginnings of its words only. */
const MOST_GROWTH = 1.3

/** A text that is cut where the reader has come furthest, whatever directions it is written in. */
export const OneLine = ({ children, ...rest }: OneLineProps) => (
  <Text maxFontSizeMultiplier={MOST_GROWTH} {...rest} numberOfLines={1}>
    {withNumbersInOrder(children)}
  </Text>
)
