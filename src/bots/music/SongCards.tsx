import { StyleSheet, View } from 'react-native'
import type { MusicCard } from '@/core/protocol'
import { fillCard } from '@/i18n/musicTexts'
import { localDigits, t, tRaw } from '@/i18n/text'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotText } from '../BotText'
import { CardHeading } from './CardHeading'
import { clock } from './musicCardRules'
import { SongProgress } from './SongProgress'
import { Art, Chip, SourceTag, TrackLine } from './TrackParts'

interface SongCardProps {
  card: MusicCard
  live: boolean
}

function headingOf({ kind, state }: MusicCard): string {
  if (kind === 'played') return t('music.played')
  return t(state?.paused ? 'music.pausedNow' : 'music.nowPlaying')
}

/** The song that plays, or one that has played. */
export function SongCard({ card, live }: SongCardProps) {
  const { track, state } = card
  const isOver = card.kind === 'played'
  return (
    <View style={styles.row}>
      <Art src={track?.art} small={isOver} />
      <View style={styles.column}>
        <CardHeading text={headingOf(card)} color={isOver ? colors.textMuted : undefined}>
          <SourceTag track={track} />
        </CardHeading>
        <TrackLine track={track} live={live} />
        {!isOver && track && <SongProgress track={track} state={state} />}
        {!isOver && <PlayerChips state={state} />}
      </View>
    </View>
  )
}

function PlayerChips({ state }: Pick<MusicCard, 'state'>) {
  const { loop = 'off', autoplay = false, volume = 100, queueCount = 0 } = state ?? {}
  return (
    <View style={styles.chips}>
      {loop !== 'off' && <Chip text={t(loop === 'track' ? 'music.loop.track' : 'music.loop.queue')} />}
      {autoplay && <Chip text={t('music.autoplay')} />}
      <Chip text={t('music.volumeChip', { n: volume })} />
      {queueCount > 0 && <Chip text={t('music.inQueue', { n: queueCount })} />}
    </View>
  )
}

/** A song that waits for its turn. */
export function QueuedCard({ card, live }: SongCardProps) {
  const { track, position, etaMs = 0 } = card
  return (
    <View style={styles.row}>
      <Art src={track?.art} />
      <View style={styles.column}>
        <CardHeading text={t('music.addedToQueue')}>
          <SourceTag track={track} />
        </CardHeading>
        <TrackLine track={track} live={live} />
        <View style={styles.chips}>
          {track?.durationMs ? <Chip text={localDigits(clock(track.durationMs))} /> : null}
          {position ? <Chip text={t('music.position', { n: position })} /> : null}
          {etaMs > 0 && <Chip text={fillCard(tRaw('music.eta'), { time: clock(etaMs) })} />}
        </View>
      </View>
    </View>
  )
}

export function PlaylistCard({ card }: { card: MusicCard }) {
  const { title, count = 0, truncated, first } = card
  return (
    <View style={styles.row}>
      <Art src={first?.art} />
      <View style={styles.column}>
        <CardHeading text={t('music.playlistAdded')} />
        <BotText lines={2} side="left" style={styles.title}>
          {title ?? t('music.playlist')}
        </BotText>
        <View style={styles.chips}>
          <Chip text={t('music.songs', { n: count })} />
          {truncated && <Chip text={t('music.truncated')} />}
        </View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10 },
  column: { flex: 1, minWidth: 0, gap: 3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 5, marginTop: 4 },
  title: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
})
