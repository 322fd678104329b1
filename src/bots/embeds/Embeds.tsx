import type { ReactNode } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import type { Embed } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { dirStyle, langDir, writtenDir } from '@/i18n/direction'
import { formatClock, formatDateSeparator } from '@/i18n/format'
import type { MediaItem } from '@/media/openMediaFrom'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { openLink } from '@/web-pages/openLink'
import { botColors } from '../botColors'
import { BotText } from '../BotText'
import type { BotMessage } from '../usePress'
import { CardText } from './CardText'
import { EmbedPicture, RoundPicture } from './EmbedPicture'
import { cardsOf, colorHex, type EmbedField, fieldRows } from './embedRules'

const WIDE = 420

interface CardLook {
  width: number
  /** Links and pictures open. */
  live: boolean
  onOpenMedia?: (item: MediaItem) => void
}

/** The cards that an app has put into a message. */
export function Embeds({ m, ...look }: CardLook & { m: Pick<BotMessage, 'meta'> }) {
  const cards = cardsOf(m)
  if (cards.length === 0) return null
  return (
    <View style={styles.cards}>
      {cards.map((embed, at) => (
        <Card key={at} embed={embed} {...look} />
      ))}
    </View>
  )
}

function Card({ embed, width, live, onOpenMedia }: CardLook & { embed: Embed }) {
  const { author, title, url, description, fields, thumbnail, image } = embed
  const pictures = { live, onOpenMedia }
  return (
    <View
      testID="embed"
      style={[styles.card, { width, borderLeftColor: colorHex(embed.color) ?? botColors.stripe }]}
    >
      <View style={styles.top}>
        <View style={styles.main}>
          {author?.name ? (
            <View style={styles.author}>
              <RoundPicture src={author.icon} size={22} />
              <Linked url={author.url} live={live}>
                <BotText lines={1} style={[styles.authorName, author.url && styles.underlined]}>
                  {author.name}
                </BotText>
              </Linked>
            </View>
          ) : null}
          {title && (
            <Linked url={url} live={live}>
              <BotText style={[styles.title, url && styles.link]}>{title}</BotText>
            </Linked>
          )}
          {description && <CardText text={description} live={live} />}
          <Fields rows={fieldRows(fields, width >= WIDE ? 3 : 2)} live={live} />
        </View>
        {thumbnail && <EmbedPicture key={thumbnail} src={thumbnail} kind="thumb" {...pictures} />}
      </View>
      {image && <EmbedPicture key={image} src={image} kind="image" {...pictures} />}
      <Footer embed={embed} />
    </View>
  )
}

interface LinkedProps {
  url: string | undefined
  live: boolean
  children: ReactNode
}

const Linked = ({ url, live, children }: LinkedProps) =>
  url ? (
    <Pressable
      accessibilityRole="link"
      disabled={!live}
      onPress={() => openLink(url)}
      style={({ pressed }) => [styles.linked, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  ) : (
    <View style={styles.linked}>{children}</View>
  )

function Fields({ rows, live }: { rows: EmbedField[][]; live: boolean }) {
  if (rows.length === 0) return null
  return (
    <View style={styles.fields}>
      {rows.map((row, at) => (
        <View key={at} style={styles.fieldRow}>
          {row.map(({ name, value }, place) => (
            <View key={place} style={styles.field}>
              <BotText style={styles.fieldName}>{name}</BotText>
              <CardText text={value} live={live} fallback={writtenDir(name)} style={styles.fieldValue} />
            </View>
          ))}
        </View>
      ))}
    </View>
  )
}

function timeLabel(time: Embed['timestamp']): string {
  const text = String(time ?? '')
  return [formatDateSeparator(text, serviceNow()), formatClock(text)].filter(Boolean).join(' ')
}

function Footer({ embed: { footer, timestamp } }: { embed: Embed }) {
  const time = timeLabel(timestamp)
  if (!footer?.text && !time) return null
  return (
    <View style={styles.footer}>
      <RoundPicture src={footer?.icon} size={18} />
      {footer?.text ? (
        <View style={styles.footerWords}>
          <BotText lines={2} style={styles.small}>
            {footer.text}
          </BotText>
        </View>
      ) : null}
      {footer?.text && time ? <View style={styles.divider} /> : null}
      {time !== '' && <OneLine style={[styles.small, dirStyle(langDir())]}>{time}</OneLine>}
    </View>
  )
}

const styles = StyleSheet.create({
  cards: { gap: 6, marginTop: 2, marginBottom: 4 },
  card: {
    padding: 10,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    borderLeftWidth: 4,
    overflow: 'hidden',
    backgroundColor: colors.bgSecondary,
  },
  top: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  main: { flex: 1, minWidth: 0, gap: 4 },
  author: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  authorName: { ...textStyles.note, fontFamily: fonts.bold, color: colors.textPrimary },
  underlined: { textDecorationLine: 'underline' },
  linked: { flexGrow: 1, flexShrink: 1, minWidth: 0 },
  pressed: { opacity: 0.7 },
  title: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
  link: { color: botColors.link },
  fields: { gap: 8, marginTop: 4 },
  fieldRow: { flexDirection: 'row', gap: 12 },
  field: { flex: 1, minWidth: 0 },
  fieldName: { ...textStyles.note, fontFamily: fonts.bold, color: colors.textPrimary },
  fieldValue: { fontSize: textStyles.note.fontSize },
  footer: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 7, marginTop: 6 },
  footerWords: { flexShrink: 1, minWidth: 0 },
  small: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
  divider: { width: 1, height: 11, backgroundColor: colors.textMuted, opacity: 0.5 },
})
