import { Text, type TextProps } from 'react-native'
import { detectDirection, type Direction, dirStyle, withCodesInOrder } from '@/i18n/direction'
import { OneLine } from './OneLine'
import { type Side, textAt } from './textAt'

interface WrittenTextProps extends Omit<TextProps, 'children'> {
  children: string
  /** Of a text without letters. */
  fallback?: Direction
  /** Where its lines begin; otherwise where they are read from. */
  side?: Side
}

/** Words that somebody has written: they run as their first letter does, and numbers among them stay in order. */
export function WrittenText({ children, fallback = 'ltr', side, style, ...rest }: WrittenTextProps) {
  const direction = detectDirection(children, fallback)
  const directed = [style, side ? textAt(side, direction) : dirStyle(direction)]
  if (rest.numberOfLines === 1) {
    return (
      <OneLine {...rest} style={directed}>
        {children}
      </OneLine>
    )
  }
  return (
    <Text {...rest} style={directed}>
      {withCodesInOrder(children)}
    </Text>
  )
}
