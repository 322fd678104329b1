import type { ReactNode } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { dirStyle, langDir } from '@/i18n/direction'
import { PageHeader } from '@/ui/PageHeader'
import { colors, fonts } from '@/ui/theme'

interface SettingsPageProps {
  title: string
  desc?: string
  /** In place of leaving the screen. */
  onBack?: () => void
  /** At the end of the header. */
  right?: ReactNode
  children: ReactNode
}

export function SettingsPage({ title, desc, onBack, right, children }: SettingsPageProps) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={title} onBack={onBack}>
        {right}
      </PageHeader>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 28 }]}
      >
        {desc !== undefined && <Text style={[styles.desc, dirStyle(langDir())]}>{desc}</Text>}
        {children}
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  page: {
    width: '100%',
    maxWidth: 640,
    alignSelf: 'center',
    gap: 16,
    paddingHorizontal: 14,
    paddingTop: 4,
  },
  desc: {
    paddingHorizontal: 4,
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 13.5,
    lineHeight: 22,
  },
})
