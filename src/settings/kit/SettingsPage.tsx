import type { ComponentProps } from 'react'
import { StyleSheet } from 'react-native'
import { Page } from '@/ui/Page'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'

export function SettingsPage({ desc, children, ...page }: ComponentProps<typeof Page> & { desc?: string }) {
  return (
    <Page {...page}>
      {desc !== undefined && <AppText style={styles.desc}>{desc}</AppText>}
      {children}
    </Page>
  )
}

const styles = StyleSheet.create({
  desc: { ...textStyles.note, paddingHorizontal: 4, color: colors.textMuted },
})
