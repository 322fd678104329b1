import type { StyleProp, TextStyle } from 'react-native'
import { clip, forOneLine } from '@/core/textCut'
import type { Direction } from '@/i18n/direction'
import type { Side } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'

/** More than the widest line holds. */
const LINE_MAX = 300

interface BotTextProps {
  children: string
  /** The most it may take. */
  lines?: number
  /** Of a text without letters. */
  fallback?: Direction
  /** Where its lines begin; otherwise where they are read from. */
  side?: Side
  style?: StyleProp<TextStyle>
}

/** Words that a bot has sent keep to their lines. */
export function BotText({ children, lines, ...rest }: BotTextProps) {
  const most = lines ? clip(children, lines * LINE_MAX) : children
  return (
    <WrittenText {...rest} numberOfLines={lines}>
      {lines === 1 ? forOneLine(children) : most}
    </WrittenText>
  )
}
