import { StyleSheet, View } from 'react-native'
import type { MusicTrack } from '@/core/protocol'
import { localDigits } from '@/i18n/text'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotText } from '../BotText'
import { SmallSpinner } from '../SmallSpinner'
import { clock } from './musicCardRules'
import { SourceTag } from './TrackParts'

interface SongRowProps {
  song: MusicTrack
  withSource?: boolean
  busy?: boolean
}

/** A song in a list. */
export function SongRow({ song, withSource = false, busy = false }: SongRowProps) {
  const { n, title, author, durationMs } = song
  return (
    <View style={styles.row}>
      <View style={styles.place}>
        {busy ? (
          <SmallSpinner color={colors.accent} />
        ) : (
          <OneLine style={styles.number}>{n === undefined ? '' : localDigits(n)}</OneLine>
        )}
      </View>
      <View style={styles.words}>
        <BotText lines={1} side="left" style={styles.title}>
          {title}
        </BotText>
        {author && (
          <BotText lines={1} side="left" style={styles.author}>
            {author}
          </BotText>
        )}
        {withSource && <SourceTag track={song} />}
      </View>
      {durationMs ? <OneLine style={styles.time}>{localDigits(clock(durationMs))}</OneLine> : null}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 4 },
  place: { width: 20, alignItems: 'center' },
  number: { ...textStyles.hint, fontFamily: fonts.semibold, color: colors.textMuted },
  words: { flex: 1, minWidth: 0, gap: 1 },
  title: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
  author: { ...textStyles.hint, color: colors.textMuted },
  time: { ...textStyles.tiny, maxWidth: 72, color: colors.textMuted },
})
