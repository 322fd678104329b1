import { StyleSheet, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressRow } from '@/ui/PressRow'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'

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
  const color = danger ? colors.danger : colors.textPrimary
  return (
    <PressRow
      accessibilityRole="button"
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      danger={danger}
      style={[styles.item, disabled && styles.disabled]}
    >
      <Icon name={icon} size={20} color={danger ? colors.danger : colors.textSecondary} />
      <View style={styles.words}>
        <OneLine style={[styles.label, { color }, textAt('left', langDir())]}>{label}</OneLine>
        {hint ? <OneLine style={[styles.hint, textAt('left', langDir())]}>{hint}</OneLine> : null}
      </View>
      {more && <Icon name="chevron-right" size={17} color={colors.textMuted} />}
    </PressRow>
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
  label: { ...textStyles.label, color: colors.textPrimary },
  hint: { ...textStyles.hint, color: colors.textMuted },
})
