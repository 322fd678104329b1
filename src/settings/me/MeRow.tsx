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
import { colors, textStyles } from '@/ui/theme'

interface MeRowProps {
  icon: IconName
  tint: string
  title: string
  desc?: string
  right?: ReactNode
  onPress: () => void
}

export function MeRow({ icon, tint, title, desc, right, onPress }: MeRowProps) {
  return (
    <PressRow accessibilityRole="button" onPress={onPress} style={[styles.row, readingRow()]}>
      <View style={[styles.tile, { backgroundColor: tint }]}>
        <Icon name={icon} size={19} color={colors.textHeading} />
      </View>
      <View style={styles.texts}>
        <OneLine style={[styles.title, dirStyle(langDir())]}>{title}</OneLine>
        {desc !== undefined && (
          <AppText numberOfLines={2} style={styles.desc}>
            {desc}
          </AppText>
        )}
      </View>
      {right}
      <ForwardMark />
    </PressRow>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    gap: 12,
    minHeight: 62,
    paddingVertical: 8,
    paddingHorizontal: 14,
  },
  tile: { width: 38, height: 38, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  title: { ...textStyles.label, color: colors.textPrimary },
  desc: { ...textStyles.note, color: colors.textMuted },
})
