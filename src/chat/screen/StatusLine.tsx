import { StyleSheet } from 'react-native'
import { type Direction, langDir } from '@/i18n/direction'
import { swapIn, swapOut } from '@/ui/motion/chatAnim'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { TypingDots } from './TypingDots'

export const STATUS_HEIGHT = 18

interface StatusLineProps {
  /** What is told; a new kind fades in. */
  kind: string
  /** '' for nothing. */
  text: string
  color?: string
  dir?: Direction
}

/** The small line under the title of a chat or a channel. */
export function StatusLine({ kind, text, color = colors.textMuted, dir = langDir() }: StatusLineProps) {
  return (
    <MotionScope>
      {text !== '' && (
        <Moving key={kind} entering={swapIn} exiting={swapOut} style={styles.line}>
          {kind === 'typing' && <TypingDots color={color} />}
          <OneLine style={[styles.text, textAt('left', dir), { color }]}>{text}</OneLine>
        </Moving>
      )}
    </MotionScope>
  )
}

const styles = StyleSheet.create({
  line: { minHeight: STATUS_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 5 },
  text: { ...textStyles.hint, lineHeight: STATUS_HEIGHT, flexShrink: 1 },
})
