import { StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { PageHeader } from './PageHeader'
import { colors, fonts } from './theme'

/** Stands where a screen is still missing: says which one, and leads back. */
export function UnbuiltScreen({ title }: { title: string }) {
  const insets = useSafeAreaInsets()
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={title} />
      <View style={styles.body}>
        <Text style={[styles.note, dirStyle(langDir())]}>{t('toast.comingSoon')}</Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  body: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32, paddingBottom: 96 },
  note: {
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 15,
    lineHeight: 24,
    textAlign: 'center',
  },
})
