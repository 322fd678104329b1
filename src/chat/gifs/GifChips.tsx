import { memo, type ReactNode } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { t, tDynamic } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { GIF_CHIPS } from './gifPaneRules'
import type { GifChipId } from './gifSearch'

interface GifChipsProps {
  chip: GifChipId
  hasRecent: boolean
  onChoose: (chip: GifChipId) => void
}

export const GifChips = memo(function GifChips({ chip, hasRecent, onChoose }: GifChipsProps) {
  const sign = (name: 'clock' | 'trending', id: GifChipId) => (
    <Icon name={name} size={14} color={id === chip ? colors.accent : colors.textMuted} />
  )
  return (
    <ScrollView
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      style={styles.row}
      contentContainerStyle={styles.chips}
    >
      {(hasRecent || chip === 'recent') && (
        <Chip
          on={chip === 'recent'}
          icon={sign('clock', 'recent')}
          label={t('chat.gifChip_recent')}
          onPress={() => onChoose('recent')}
        />
      )}
      <Chip
        on={chip === 'trending'}
        icon={sign('trending', 'trending')}
        label={t('chat.gifChip_trending')}
        onPress={() => onChoose('trending')}
      />
      {GIF_CHIPS.map(({ id, emoji }) => (
        <Chip
          key={id}
          on={chip === id}
          icon={
            <Text allowFontScaling={false} style={styles.emoji}>
              {emoji}
            </Text>
          }
          label={tDynamic(`chat.gifChip_${id}`)}
          onPress={() => onChoose(id)}
        />
      ))}
    </ScrollView>
  )
})

interface ChipProps {
  on: boolean
  icon: ReactNode
  label: string
  onPress: () => void
}

const Chip = ({ on, icon, label, onPress }: ChipProps) => (
  <PressScale
    role="tab"
    aria-label={label}
    aria-selected={on}
    onPress={onPress}
    style={[styles.chip, on && styles.on]}
  >
    {icon}
    <AppText numberOfLines={1} maxFontSizeMultiplier={1.2} style={[styles.label, on && styles.onLabel]}>
      {label}
    </AppText>
  </PressScale>
)

const styles = StyleSheet.create({
  row: { flexGrow: 0, flexShrink: 0, height: 42 },
  chips: { alignItems: 'center', gap: 6, paddingHorizontal: 8 },
  chip: {
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 11,
    borderRadius: 15,
    backgroundColor: colors.bgTertiary,
  },
  on: { backgroundColor: colors.accentSoft },
  emoji: { fontSize: 14 },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  onLabel: { color: colors.accent },
})
