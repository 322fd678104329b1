import { Pressable, StyleSheet, View } from 'react-native'
import type { MusicTrack } from '@/core/protocol'
import { dirStyle, langDir } from '@/i18n/direction'
import { fillCard } from '@/i18n/musicTexts'
import { tRaw } from '@/i18n/text'
import { Picture } from '@/platform/views/Picture'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { usePictureSource } from '@/ui/usePictureSource'
import { openLink } from '@/web-pages/openLink'
import { BotText } from '../BotText'
import { sourceText } from './musicCardRules'

export const Chip = ({ text }: { text: string }) => (
  <View style={styles.chip}>
    <OneLine style={[styles.chipText, dirStyle(langDir())]}>{text}</OneLine>
  </View>
)

/** Where the song comes from. */
export function SourceTag({ track }: { track: MusicTrack | undefined }) {
  const text = track && sourceText(track)
  if (!text) return null
  return (
    <View style={styles.tag}>
      <BotText lines={1} style={styles.tagText}>
        {text}
      </BotText>
    </View>
  )
}

interface ArtProps {
  src: string | undefined
  small?: boolean
}

/** The cover of a song. */
export function Art({ src, small = false }: ArtProps) {
  const picture = usePictureSource(src)
  return (
    <View style={[styles.art, small && styles.smallArt]}>
      {picture ? (
        <Picture key={picture.uri} {...picture} />
      ) : (
        <Icon name="music" size={small ? 16 : 20} color={colors.textMuted} />
      )}
    </View>
  )
}

export function TrackLine({ track, live }: { track: MusicTrack | undefined; live: boolean }) {
  if (!track) return null
  const { title, author, url, requester } = track
  const link = live && url?.startsWith('https://') ? url : null
  const words = (
    <View style={styles.titleWords}>
      <BotText lines={2} side="left" style={styles.title}>
        {title}
      </BotText>
    </View>
  )
  return (
    <View style={styles.lines}>
      {link ? (
        <Pressable accessibilityRole="link" onPress={() => openLink(link)} style={styles.titleRow}>
          {words}
          <Icon name="open-link" size={11} color={colors.textMuted} />
        </Pressable>
      ) : (
        <View style={styles.titleRow}>{words}</View>
      )}
      {author && (
        <BotText lines={1} side="left" style={styles.author}>
          {author}
        </BotText>
      )}
      {requester?.name ? (
        <BotText lines={1} side="left" fallback={langDir()} style={styles.requester}>
          {fillCard(tRaw('music.requestedBy'), { name: requester.name })}
        </BotText>
      ) : null}
    </View>
  )
}

const styles = StyleSheet.create({
  chip: {
    maxWidth: '100%',
    height: 22,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: colors.bgTertiary,
  },
  chipText: { ...textStyles.tiny, color: colors.textSecondary },
  tag: {
    maxWidth: '100%',
    flexShrink: 1,
    alignSelf: 'flex-start',
    paddingHorizontal: 6,
    borderRadius: 8,
    backgroundColor: colors.bgTertiary,
  },
  tagText: { ...textStyles.tiny, fontFamily: fonts.semibold, color: colors.textMuted },
  art: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: colors.bgTertiary,
  },
  smallArt: { width: 40, height: 40, borderRadius: 8 },
  lines: { gap: 1 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  titleWords: { flexShrink: 1, minWidth: 0 },
  title: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
  author: { ...textStyles.note, color: colors.textSecondary },
  requester: { ...textStyles.tiny, fontFamily: fonts.regular, color: colors.textMuted },
})
