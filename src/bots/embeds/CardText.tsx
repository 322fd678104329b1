import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native'
import { detectDirection, type Direction, dirStyle, isolateLtr } from '@/i18n/direction'
import { linkProps } from '@/platform/views/linkProps'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'
import { openLink } from '@/web-pages/openLink'
import { botColors } from '../botColors'
import { blocksOf, type Span } from './cardMarkup'
import { safeHref } from './embedRules'

interface CardTextProps {
  text: string
  live: boolean
  /** Of paragraphs without letters. */
  fallback?: Direction
  style?: StyleProp<TextStyle>
}

/** Text of a card with its small markup. */
export function CardText({ text, live, fallback = 'ltr', style }: CardTextProps) {
  return (
    <View style={styles.blocks}>
      {blocksOf(text).map((block, at) =>
        block.kind === 'code' ? (
          <View key={at} style={styles.box}>
            <Text selectable style={[styles.code, dirStyle('ltr')]}>
              {block.text}
            </Text>
          </View>
        ) : (
          <Text key={at} style={[styles.text, style, dirStyle(dirOf(block.spans, fallback))]}>
            {block.spans.map((span, place) => (
              <SpanText key={place} span={span} live={live} />
            ))}
          </Text>
        ),
      )}
    </View>
  )
}

const dirOf = (spans: Span[], fallback: Direction) =>
  detectDirection(spans.map(({ text }) => text).join(''), fallback)

function SpanText({ span, live }: { span: Span; live: boolean }) {
  const { kind, text, isCode } = span
  if (kind === 'text') return text
  if (kind !== 'link')
    return <Text style={spanStyles[kind]}>{kind === 'code' ? isolateLtr(text) : text}</Text>
  const href = safeHref(span.href)
  return (
    <Text
      accessibilityRole="link"
      {...(live && href && linkProps(href, () => openLink(href)))}
      style={[isCode && spanStyles.code, styles.link]}
    >
      {isCode || text === span.href ? isolateLtr(text) : text}
    </Text>
  )
}

const code = { fontFamily: 'monospace', fontSize: textStyles.hint.fontSize } as const

const spanStyles = StyleSheet.create({
  b: { color: colors.textPrimary, fontFamily: fonts.extrabold },
  i: { color: colors.textPrimary },
  code: { ...code, backgroundColor: colors.bgTertiary },
})

const styles = StyleSheet.create({
  blocks: { gap: 4 },
  text: { fontFamily: fonts.regular, ...ofSize(13.5), lineHeight: 21.6, color: colors.textSecondary },
  link: { color: botColors.link },
  box: {
    padding: 8,
    borderRadius: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
  },
  code: { ...code, lineHeight: 18, color: colors.textPrimary, textAlign: 'left' },
})
