import { useMemo, useState } from 'react'
import { StyleSheet, Text, type ViewStyle } from 'react-native'
import { hasBothDirections } from '@/i18n/direction'
import { beginningThatFits, ellipsisAfter } from './oneLineRules'
import type { OneLineProps } from './oneLineTypes'
import { useMeasured } from './useMeasured'

/**
 * A browser cuts a line where it ends on the screen. Where the direction changes, that may be the beginning
 * of a word, or of a whole sentence.
 */
export const OneLine = (props: OneLineProps) =>
  hasBothDirections(props.children) ? <MixedLine {...props} /> : <Text {...props} numberOfLines={1} />

const canvas = document.createElement('canvas').getContext('2d')

function widthIn(font: string, text: string): number {
  if (!canvas) return 0
  canvas.font = font
  return canvas.measureText(text).width
}

function MixedLine({ children: text, style, ...rest }: OneLineProps) {
  const [room, setRoom] = useState(Infinity)
  // A hidden line has no width.
  const measured = useMeasured(({ width }) => width > 0 && setRoom(width))
  const { fontSize, fontFamily } = StyleSheet.flatten(style)
  const font = `${fontSize}px ${fontFamily}`
  const shown = useMemo(
    () => beginningThatFits(text, (part) => widthIn(font, part) < room + 1),
    [text, font, room],
  )
  return (
    <Text {...rest} {...measured} numberOfLines={1} style={[style, shown !== text && styles.cut]}>
      {shown}
      {shown !== text && (
        <>
          {ellipsisAfter(shown)}
          <Text style={styles.rest}>{text.slice(shown.length)}</Text>
        </>
      )}
    </Text>
  )
}

const styles = StyleSheet.create({
  cut: { textOverflow: 'clip' } as ViewStyle,
  // Keeps the line as long as it would be, so that it takes the room it can get.
  rest: { display: 'inline-block', opacity: 0 } as unknown as ViewStyle,
})
