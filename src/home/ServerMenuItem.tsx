import { Pressable, StyleSheet, Text, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { DANGER_RIPPLE, pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { MUTE_OPTIONS } from './serverMuteRules'

interface ServerMenuItemProps {
  icon: IconName
  label: string
  hint?: string
  onPress: () => void
  danger?: boolean
  disabled?: boolean
  /** Leads to another page. */
  more?: boolean
}

/** A row of a server's sheet. */
export function ServerMenuItem(props: ServerMenuItemProps) {
  const { icon, label, hint, onPress, danger = false, disabled = false, more = false } = props
  const ripple = danger ? DANGER_RIPPLE : ROW_RIPPLE
  const color = danger ? colors.danger : colors.textPrimary
  return (
    <Pressable
      accessibilityRole="button"
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      android_ripple={ripple}
      style={({ pressed }) => [
        styles.item,
        { backgroundColor: pressedBg(pressed, ripple.color) },
        disabled && styles.disabled,
      ]}
    >
      <Icon name={icon} size={20} color={danger ? colors.danger : colors.textSecondary} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.label, { color }, textAt('left', langDir())]}>
          {label}
        </Text>
        {hint ? (
          <Text numberOfLines={1} style={[styles.hint, textAt('left', langDir())]}>
            {hint}
          </Text>
        ) : null}
      </View>
      {more && <Icon name="chevron-right" size={17} color={colors.textMuted} />}
    </Pressable>
  )
}

interface ServerMutePageProps {
  onBack: () => void
  /** null mutes without an end. */
  onPick: (minutes: number | null) => void
}

/** How long to mute a server, as a page of its sheet. */
export function ServerMutePage({ onBack, onPick }: ServerMutePageProps) {
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('common.back')}
        onPress={onBack}
        android_ripple={ROW_RIPPLE}
        style={({ pressed }) => [styles.item, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
      >
        <Icon name="chevron-left" size={20} color={colors.textSecondary} />
        <Text numberOfLines={1} style={[styles.label, styles.title, textAt('left', langDir())]}>
          {t('srv.mute')}
        </Text>
      </Pressable>
      {MUTE_OPTIONS.map(({ minutes, label }) => (
        <ServerMenuItem key={label} icon="bell-off" label={label} onPress={() => onPick(minutes)} />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  item: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 50,
    gap: 14,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: 'hidden',
  },
  disabled: { opacity: 0.4 },
  words: { flex: 1, minWidth: 0 },
  label: { color: colors.textPrimary, fontFamily: fonts.medium, fontSize: 15, lineHeight: 24 },
  title: { flex: 1, color: colors.textHeading, fontFamily: fonts.bold },
  hint: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 12, lineHeight: 19 },
})
