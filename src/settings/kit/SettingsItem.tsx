import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { ForwardMark } from '@/ui/ForwardMark'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'

interface SettingsItemProps {
  icon: IconName
  /** In place of the icon. */
  mark?: ReactNode
  label: string
  onPress: () => void
  value?: string
  /** In place of the arrow. */
  right?: ReactNode
  /** For a row that is a switch. */
  checked?: boolean
  disabled?: boolean
  danger?: boolean
  /** The last one of a group has no line under it. */
  last?: boolean
}

export function SettingsItem({
  icon,
  mark,
  label,
  onPress,
  value,
  right,
  checked,
  disabled = false,
  danger = false,
  last = false,
}: SettingsItemProps) {
  const tint = danger ? colors.danger : colors.accent
  const direction = dirStyle(langDir())
  return (
    <View>
      <PressRow
        accessibilityRole={checked === undefined ? 'button' : 'switch'}
        aria-checked={checked}
        onPress={onPress}
        disabled={disabled}
        danger={danger}
        style={[styles.row, readingRow()]}
      >
        <View style={[styles.tile, { backgroundColor: danger ? colors.dangerSoft : colors.accentSoft }]}>
          {mark ?? <Icon name={icon} size={18} color={tint} />}
        </View>
        <AppText style={[styles.label, danger && { color: colors.danger }]}>{label}</AppText>
        {value !== undefined && <OneLine style={[styles.value, direction]}>{value}</OneLine>}
        {right ?? (!danger && <ForwardMark />)}
      </PressRow>
      {!last && <View style={[styles.line, styles[readingSide()]]} />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingVertical: 5,
    paddingHorizontal: 12,
  },
  tile: { width: 32, height: 32, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  label: { ...textStyles.label, flex: 1, color: colors.textPrimary },
  value: { ...textStyles.note, maxWidth: '45%', color: colors.textMuted },
  line: { height: StyleSheet.hairlineWidth, backgroundColor: colors.border },
  // Where the icons end.
  left: { marginLeft: 56 },
  right: { marginRight: 56 },
})
