import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { MusicCard } from '@/core/protocol'
import { musicErrorKey } from '@/i18n/codeTexts'
import { langDir } from '@/i18n/direction'
import { musicNoticeText } from '@/i18n/musicTexts'
import { colors, textStyles } from '@/ui/theme'
import { botColors } from '../botColors'
import { shownText } from '../botFields'
import { BotText } from '../BotText'
import { type BotMessage, takesPresses, usePress } from '../usePress'
import { CardButtons } from './CardButtons'
import { HelpCard, QueueCard, SearchCard } from './ListCards'
import { Lyrics } from './Lyrics'
import { botCardOf } from './musicCardRules'
import { PlaylistCard, QueuedCard, SongCard } from './SongCards'
import { UsedBy } from './UsedBy'

interface BotCardProps {
  m: BotMessage
  /** Links open and buttons press. */
  live: boolean
  width: number
  /** Stands in a frame of its own. */
  bare?: boolean
}

/** What a music bot answers. */
export function BotCard({ m, live, width, bare = false }: BotCardProps) {
  const { busy, press } = usePress(m, musicErrorKey)
  const card = botCardOf(m)
  if (!card) return null
  const presses = { usable: live && takesPresses(m), busy, onPress: (id: string) => void press(id) }
  return (
    <View
      testID="bot-card"
      style={[
        styles.card,
        { width },
        !bare && styles.frame,
        !bare && { borderLeftColor: barColor(card) },
        card.kind === 'played' && styles.played,
      ]}
    >
      {card.by?.cmd ? <UsedBy {...card.by} /> : null}
      <CardBody card={card} live={live} presses={presses} content={m.content} />
    </View>
  )
}

export interface CardPresses {
  usable: boolean
  busy: string | null
  onPress: (id: string) => void
}

interface CardBodyProps {
  card: MusicCard
  live: boolean
  presses: CardPresses
  content: string
}

function CardBody({ card, live, presses, content }: CardBodyProps): ReactNode {
  const buttons = <CardButtons rows={card.components} {...presses} />
  switch (card.kind) {
    case 'nowplaying':
      return (
        <>
          <SongCard card={card} live={live} />
          {buttons}
        </>
      )
    case 'played':
      return <SongCard card={card} live={live} />
    case 'queued':
      return <QueuedCard card={card} live={live} />
    case 'playlist':
      return <PlaylistCard card={card} />
    case 'queue':
      return (
        <>
          <QueueCard card={card} />
          {buttons}
        </>
      )
    case 'search':
      return (
        <>
          <SearchCard card={card} presses={presses} />
          {buttons}
        </>
      )
    case 'lyrics':
      return <Lyrics card={card} />
    case 'help':
      return <HelpCard card={card} />
    default:
      return (
        <BotText fallback={langDir()} style={styles.notice}>
          {(card.key && musicNoticeText(card.key, card.params)) ?? shownText(content)}
        </BotText>
      )
  }
}

const KINDS: unknown[] = ['nowplaying', 'queued', 'playlist', 'queue', 'search', 'lyrics', 'help']

function barColor({ kind, tone }: MusicCard): string {
  if (kind === 'played') return colors.border
  if (KINDS.includes(kind)) return colors.accent
  if (tone === 'error') return botColors.error
  return tone === 'warn' ? botColors.warning : colors.textMuted
}

const styles = StyleSheet.create({
  card: { gap: 6 },
  frame: {
    padding: 10,
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    borderLeftWidth: 3,
    overflow: 'hidden',
    backgroundColor: colors.bgSecondary,
  },
  played: { opacity: 0.85 },
  notice: { ...textStyles.note, color: colors.textPrimary },
})
