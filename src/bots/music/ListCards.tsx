import { Pressable, StyleSheet, Text, View } from 'react-native'
import type { MusicCard } from '@/core/protocol'
import { isolate, langDir } from '@/i18n/direction'
import { fillCard } from '@/i18n/musicTexts'
import { t, tRaw } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { BotText } from '../BotText'
import type { CardPresses } from './BotCard'
import { CardHeading } from './CardHeading'
import { clock, musicTerm } from './musicCardRules'
import { SongRow } from './SongRow'

/** One page of the songs that wait. */
export function QueueCard({ card }: { card: MusicCard }) {
  const { total = 0, totalMs, now, items = [], page = 1, pages = 1 } = card
  return (
    <>
      <CardHeading icon="queue" text={t('music.queueTitle')}>
        <OneLine style={[styles.muted, styles.total, textAt('left', langDir())]}>
          {fillCard(tRaw('music.queueTotal'), { n: total, time: clock(totalMs) })}
        </OneLine>
      </CardHeading>
      {now?.title ? (
        <BotText lines={1} side="left" fallback={langDir()} style={styles.now}>
          {`${t('music.nowPlaying')}: ${now.title}`}
        </BotText>
      ) : null}
      {items.length > 0 ? (
        items.map((song, place) => <SongRow key={place} song={song} />)
      ) : (
        <AppText side="left" style={styles.muted}>
          {t('music.queueEmpty')}
        </AppText>
      )}
      {pages > 1 && (
        <OneLine style={[styles.muted, textAt('left', langDir())]}>
          {t('music.page', { p: page, n: pages })}
        </OneLine>
      )}
    </>
  )
}

/** What a search found; a song is picked by its row as by its button. */
export function SearchCard({ card, presses }: { card: MusicCard; presses: CardPresses }) {
  const { items = [], components = [], query = '' } = card
  const { usable, busy, onPress } = presses
  const open = components.flatMap(({ buttons }) => buttons).filter(({ disabled }) => !disabled)
  return (
    <>
      <CardHeading text={fillCard(tRaw('music.resultsFor'), { q: query })} />
      {items.map((song, place) => {
        const pick = open.find(({ id }) => id === `music:pick:${song.n}`)?.id
        return (
          <Pressable
            key={place}
            accessibilityRole={pick ? 'button' : undefined}
            accessibilityLabel={pick && `${t('music.btn.pick', { n: song.n ?? 0 })}: ${song.title}`}
            disabled={!usable || !pick || busy !== null}
            onPress={() => pick && onPress(pick)}
            style={({ pressed }) => [styles.result, pressed && styles.pressed]}
          >
            <SongRow song={song} withSource busy={pick !== undefined && busy === pick} />
          </Pressable>
        )
      })}
    </>
  )
}

/** All that the bot understands. */
export function HelpCard({ card }: { card: MusicCard }) {
  return (
    <>
      <CardHeading icon="music" text={t('music.helpTitle')} />
      {card.commands?.map(({ name, arg, dj }, place) => {
        const hint = musicTerm('arg', arg)
        const about = musicTerm('cmd', name)
        return (
          <View key={place}>
            <Text numberOfLines={1} style={[styles.command, textAt('left', 'ltr')]}>
              {`/${name}`}
              {hint && <Text style={styles.muted}>{` ${isolate(hint)}`}</Text>}
              {dj && <Text style={styles.dj}>{'  DJ'}</Text>}
            </Text>
            {about && (
              <AppText numberOfLines={2} side="left" style={styles.muted}>
                {about}
              </AppText>
            )}
          </View>
        )
      })}
    </>
  )
}

const styles = StyleSheet.create({
  muted: { ...textStyles.hint, color: colors.textMuted },
  total: { flexShrink: 1 },
  now: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  result: { marginHorizontal: -4, paddingHorizontal: 4, borderRadius: 8 },
  pressed: { backgroundColor: whiteA(0.06) },
  command: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.accent },
  dj: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.accent },
})
