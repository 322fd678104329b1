import type { ComponentProps } from 'react'
import { StyleSheet, Text } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { Page } from '@/ui/Page'
import { colors, textStyles } from '@/ui/theme'

export function SettingsPage({ desc, children, ...page }: ComponentProps<typeof Page> & { desc?: string }) {
  return (
    <Page {...page}>
      {desc !== undefined && <Text style={[styles.desc, dirStyle(langDir())]}>{desc}</Text>}
      {children}
    </Page>
  )
}

const styles = StyleSheet.create({
  desc: { ...textStyles.note, paddingHorizontal: 4, color: colors.textMuted },
})
