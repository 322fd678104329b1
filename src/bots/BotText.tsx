import { type StyleProp, Text, type TextStyle } from 'react-native'
import { clip, forOneLine } from '@/core/textCut'
import { detectDirection, type Direction, dirStyle } from '@/i18n/direction'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'

/** More than the widest line holds. */
const LINE_MAX = 300

interface BotTextProps {
  children: string
  /** The most it may take. */
  lines?: number
  /** Of a text without letters. */
  fallback?: Direction
  /** Stands at the left whatever its direction, as the rows of a list do. */
  atLeft?: boolean
  style?: StyleProp<TextStyle>
}

/** Words that a bot has sent: they run as their first letter does, and keep to their lines. */
export function BotText({ children, lines, fallback = 'ltr', atLeft = false, style }: BotTextProps) {
  const direction = detectDirection(children, fallback)
  const directed = [style, atLeft ? textAt('left', direction) : dirStyle(direction)]
  if (lines === 1) return <OneLine style={directed}>{forOneLine(children)}</OneLine>
  return (
    <Text numberOfLines={lines} style={directed}>
      {lines ? clip(children, lines * LINE_MAX) : children}
    </Text>
  )
}
