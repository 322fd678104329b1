import { useCallback, useRef, useState } from 'react'
import { StyleSheet, Text, type ViewStyle } from 'react-native'
import { hasBothDirections, withCodesInOrder } from '@/i18n/direction'
import { whenSized } from '@/ui/useMeasured.web'
import { beginningThatFits, ellipsisAfter } from './oneLineRules'
import type { OneLineProps } from './oneLineTypes'

/**
 * A browser cuts a line where it ends on the screen. Where the direction changes, that may be the beginning
 * of a word, or of a whole sentence.
 */
export function OneLine(props: OneLineProps) {
  const text = withCodesInOrder(props.children)
  const line = { ...props, children: text }
  return hasBothDirections(text) ? <MixedLine key={text} {...line} /> : <Text {...line} numberOfLines={1} />
}

const canvas = document.createElement('canvas').getContext('2d')

function widthIn(font: string, text: string): number {
  if (!canvas) return 0
  canvas.font = font
  return canvas.measureText(text).width
}

/** How much of its whole width a line has got; at most 1. */
function useShareShown() {
  const [share, setShare] = useState(1)
  const whole = useRef(0)
  const ref = useCallback((line: unknown) => {
    const element = line as HTMLElement | null
    if (!element) return
    return whenSized(element, () => {
      const { clientWidth, scrollWidth, childElementCount } = element
      // A hidden line has no width.
      if (clientWidth === 0) return
      if (childElementCount === 0) whole.current = scrollWidth
      setShare(Math.min(1, clientWidth / whole.current))
    })
  }, [])
  return { share, ref }
}

function MixedLine({ children: text, style, ...rest }: OneLineProps) {
  const { share, ref } = useShareShown()
  if (share === 1) {
    return (
      <Text {...rest} ref={ref} numberOfLines={1} style={style}>
        {text}
      </Text>
    )
  }
  const { fontSize, fontFamily } = StyleSheet.flatten(style)
  const font = `${fontSize}px ${fontFamily}`
  const room = widthIn(font, text) * share
  const shown = beginningThatFits(text, (part) => widthIn(font, part) <= room)
  return (
    <Text {...rest} ref={ref} numberOfLines={1} style={[style, styles.cut]}>
      {shown + ellipsisAfter(shown)}
      <Text style={styles.rest}>{text.slice(shown.length)}</Text>
    </Text>
  )
}

const styles = StyleSheet.create({
  cut: { textOverflow: 'clip' } as ViewStyle,
  // Keeps the line as long as it would be, so that it takes the room it can get.
  rest: { display: 'inline-block', opacity: 0 } as unknown as ViewStyle,
})
