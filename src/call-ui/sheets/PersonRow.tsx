import type { ReactNode } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { langDir } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { pressedBg, ROW_RIPPLE } from '@/ui/rowFeedback'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'

interface PersonRowProps {
  icon: IconName
  label: string
  onPress: () => void
  /** Of a row that is a switch. */
  checked?: boolean
  children?: ReactNode
}

export function PersonRow({ icon, label, onPress, checked, children }: PersonRowProps) {
  return (
    <Pressable
      role={checked === undefined ? 'button' : 'switch'}
      aria-checked={checked}
      android_ripple={ROW_RIPPLE}
      onPress={onPress}
      style={({ pressed }) => [styles.row, { backgroundColor: pressedBg(pressed, ROW_RIPPLE.color) }]}
    >
      <Icon name={icon} size={20} color={colors.textSecondary} />
      <Text numberOfLines={1} style={[styles.label, textAt('left', langDir())]}>
        {label}
      </Text>
      {children}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    height: 50,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: 'hidden',
  },
  label: { flex: 1, color: colors.textPrimary, fontFamily: fonts.medium, fontSize: 15 },
})
