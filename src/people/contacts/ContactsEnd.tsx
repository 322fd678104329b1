import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { useContacts } from '@/messaging/people/contactsStore'
import { LoadFailed } from '@/ui/LoadFailed'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { Pose } from '../Pose'

/** Below the contacts: why there are none, or that they are still coming. */
export function ContactsEnd({ isSearching, hasPeople }: { isSearching: boolean; hasPeople: boolean }) {
  const hasFailed = useContacts((state) => state.loadFailed && !state.loaded)
  const isOff = useContacts((state) => !state.available)
  const isComing = useContacts(({ loaded, syncing, rows }) => !loaded || (syncing && rows.length === 0))
  if (isSearching && !hasPeople) {
    return <AppText style={[styles.text, styles.alone]}>{t('contacts.noMatch')}</AppText>
  }
  if (isOff && !hasPeople) {
    return <AppText style={[styles.text, styles.alone]}>{t('contacts.off')}</AppText>
  }
  if (!isSearching && !isComing && !hasPeople) {
    return (
      <View style={styles.empty}>
        <Pose name="laugh" size={132} />
        <AppText style={styles.title}>{t('contacts.emptyTitle')}</AppText>
        <AppText style={styles.text}>{t('contacts.emptyBody')}</AppText>
      </View>
    )
  }
  if (hasFailed) {
    return <LoadFailed text={t('sec.loadFailed')} onRetry={() => void useContacts.getState().load()} />
  }
  return isComing ? <ActivityIndicator color={colors.accent} style={styles.waiting} /> : null
}

const styles = StyleSheet.create({
  waiting: { marginTop: 28 },
  empty: { alignItems: 'center', paddingTop: 20, paddingHorizontal: 32 },
  title: { ...textStyles.title, marginTop: 12, color: colors.textHeading },
  text: {
    ...textStyles.body,
    maxWidth: 360,
    marginTop: 4,
    color: colors.textMuted,
    textAlign: 'center',
  },
  alone: { alignSelf: 'center', marginTop: 40, paddingHorizontal: 24 },
})
