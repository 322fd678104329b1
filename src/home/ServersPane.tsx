import { StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { colors, fonts } from '@/ui/theme'
import { ServersIcon } from './ServersIcon'

/** Keeps the place of the servers list, which does not exist yet, and says so. */
export function ServersPane() {
  return (
    <View style={styles.pane}>
      <ServersIcon size={44} color={colors.chMuted} strokeWidth={1.5} />
      <Text style={[styles.title, dirStyle(langDir())]}>{t('nav.channels')}</Text>
      <Text style={[styles.note, dirStyle(langDir())]}>{t('common.comingSoon')}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  pane: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 48 },
  title: {
    marginTop: 14,
    color: colors.textPrimary,
    fontFamily: fonts.semibold,
    fontSize: 16,
    lineHeight: 26,
  },
  note: { color: colors.textMuted, fontFamily: fonts.regular, fontSize: 14, lineHeight: 24 },
})
