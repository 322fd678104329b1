import { StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { home } from '@/home/homeColors'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, ofSize, textStyles } from '@/ui/theme'

const BARS = [0.45, 0.85, 0.6, 0.35]

/** Sound, drawn as four still bars. */
export function Eq({ color = home.ink }: { color?: string }) {
  return (
    <View style={styles.bars} aria-hidden importantForAccessibility="no-hide-descendants">
      {BARS.map((height) => (
        <View key={height} style={[styles.bar, { height: 14 * height, backgroundColor: color }]} />
      ))}
    </View>
  )
}

/** Some of them talk with one another. */
export function VoiceChip() {
  return (
    <View style={styles.chip}>
      <Icon name="volume" size={12} color={home.chip} strokeWidth={2.2} />
      <OneLine style={styles.chipText}>{t('srv.voiceChat')}</OneLine>
    </View>
  )
}

const SHOWN = 3
const OVERLAP = -8

interface FacesProps {
  faces: readonly { id: number; name: string; avatar: string | null }[]
  /** How many people there are in all. */
  total?: number
  size?: number
  /** The colour that they stand on. */
  ring?: string
}

/** The first few people, one over the other, and how many more there are. */
export function Faces({ faces, total, size = 22, ring = colors.bgSecondary }: FacesProps) {
  if (!faces.length) return null
  const drawn = faces.slice(0, SHOWN)
  const extra = (total || faces.length) - drawn.length
  const circle = { width: size + 4, height: size + 4, borderRadius: size / 2 + 2 }
  return (
    <View style={styles.faces}>
      {drawn.map(({ id, name, avatar }, place) => (
        <View
          key={id}
          style={[styles.face, circle, { backgroundColor: ring }, place > 0 && { marginLeft: OVERLAP }]}
        >
          <Avatar name={name} id={id} uri={avatar} size={size} oneLetter textSize={Math.round(size * 0.45)} />
        </View>
      ))}
      {extra > 0 && (
        <View style={[styles.more, circle, { borderColor: ring }]}>
          <Text allowFontScaling={false} style={styles.moreText}>
            {`+${localDigits(extra)}`}
          </Text>
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'center', gap: 2, height: 14, opacity: 0.75 },
  bar: { width: 2.5, borderRadius: 1.5 },
  chip: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 20,
    paddingHorizontal: 7,
    borderRadius: 10,
    backgroundColor: home.chipBg,
  },
  chipText: { ...textStyles.tiny, fontFamily: fonts.semibold, flexShrink: 1, color: home.chip },
  faces: { flexDirection: 'row', alignItems: 'center' },
  face: { alignItems: 'center', justifyContent: 'center' },
  more: {
    width: undefined,
    minWidth: 26,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: OVERLAP,
    paddingHorizontal: 4,
    borderWidth: 2,
    backgroundColor: colors.bgTertiary,
  },
  moreText: { fontFamily: fonts.bold, ...ofSize(9.5), color: colors.textSecondary },
})
