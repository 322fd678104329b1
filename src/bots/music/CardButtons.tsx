import { Pressable, StyleSheet, View } from 'react-native'
import type { MusicButton, MusicCard } from '@/core/protocol'
import { langDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { colors, fonts, textStyles } from '@/ui/theme'
import { botColors } from '../botColors'
import { BotText } from '../BotText'
import { SmallSpinner } from '../SmallSpinner'
import { musicTerm, pickNumberOf } from './musicCardRules'

const PICK_ALL = 'music:pickall'

const ICONS = new Map<string, IconName>([
  ['play', 'play'],
  ['pause', 'pause'],
  ['skip', 'skip-forward'],
  ['stop', 'stop'],
  ['loop', 'repeat'],
  ['loop1', 'repeat-one'],
  ['shuffle', 'shuffle'],
  ['queue', 'queue'],
  ['voldown', 'volume-low'],
  ['volup', 'volume'],
  ['lyrics', 'lyrics'],
  ['prev', 'chevron-left'],
  ['next', 'chevron-right'],
])

const COLORS = new Map<string | undefined, string>([
  ['primary', colors.bgPrimary],
  ['success', colors.accent],
  ['danger', botColors.error],
])

interface CardButtonsProps {
  rows: MusicCard['components']
  /** The bot would hear of a press. */
  usable: boolean
  busy: string | null
  onPress: (id: string) => void
}

export function CardButtons({ rows = [], usable, busy, onPress }: CardButtonsProps) {
  if (rows.length === 0) return null
  return (
    <View style={styles.rows}>
      {rows.map(({ buttons }, row) => (
        <View key={row} style={styles.row}>
          {buttons.map((button, place) => (
            <CardButton
              key={place}
              button={button}
              usable={usable}
              busy={busy === button.id}
              onPress={() => onPress(button.id)}
            />
          ))}
        </View>
      ))}
    </View>
  )
}

function labelOf({ id, icon }: MusicButton): string {
  if (id === PICK_ALL) return t('music.btn.pickall')
  const n = pickNumberOf(icon)
  if (n) return t('music.btn.pick', { n })
  return (ICONS.has(icon) && musicTerm('btn', icon)) || icon
}

interface CardButtonProps {
  button: MusicButton
  usable: boolean
  busy: boolean
  onPress: () => void
}

function CardButton({ button, usable, busy, onPress }: CardButtonProps) {
  const { icon, style, disabled = false } = button
  const label = labelOf(button)
  const color = COLORS.get(style) ?? colors.textPrimary
  const glyph = ICONS.get(icon)
  const n = pickNumberOf(icon)
  const off = disabled || !usable
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={off || busy}
      hitSlop={3}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        style === 'primary' && styles.primary,
        style === 'success' && styles.success,
        pressed && styles.pressed,
        off && styles.off,
      ]}
    >
      {busy ? (
        <SmallSpinner color={color} />
      ) : glyph ? (
        <Icon name={glyph} size={15} color={color} />
      ) : (
        <BotText lines={1} fallback={langDir()} style={[n ? styles.number : styles.label, { color }]}>
          {n ? localDigits(n) : label}
        </BotText>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  rows: { gap: 6, marginTop: 4 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  button: {
    minWidth: 38,
    maxWidth: '100%',
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 9,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
  },
  primary: { borderColor: colors.accent, backgroundColor: colors.accent },
  success: { borderWidth: 1, borderColor: botColors.successEdge },
  pressed: { opacity: 0.75 },
  off: { opacity: 0.45 },
  number: { ...textStyles.note, fontFamily: fonts.bold },
  label: { ...textStyles.hint, fontFamily: fonts.semibold },
})
