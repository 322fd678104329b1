import { StyleSheet, View } from 'react-native'
import { t, type TextKey } from '@/i18n/text'
import { contactsCard } from '@/messaging/people/contactsIntroRules'
import { useContacts } from '@/messaging/people/contactsStore'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useContactAccess } from './useContactAccess'

const CARDS = {
  blocked: {
    icon: 'contacts',
    title: 'contacts.permTitle',
    body: 'contacts.permBlocked',
    button: 'contacts.openSettings',
  },
  allow: {
    icon: 'contacts',
    title: 'contacts.permTitle',
    body: 'contacts.permBody',
    button: 'contacts.permAllow',
  },
  syncOff: {
    icon: 'retry',
    title: 'contacts.syncOffTitle',
    body: 'contacts.syncOffBody',
    button: 'contacts.syncOn',
  },
} as const satisfies Record<string, Record<'title' | 'body' | 'button', TextKey> & { icon: IconName }>

/** Asks for what is missing to find people of the phone book. */
export function ContactsAccessCard() {
  const kind = useContacts(contactsCard)
  const { allow, turnOn, turningOn } = useContactAccess()
  if (!kind) return null
  const { icon, title, body, button } = CARDS[kind]
  return (
    <View style={[styles.card, readingRow()]}>
      <View style={styles.sign}>
        <Icon name={icon} size={20} color={colors.accent} />
      </View>
      <View style={styles.words}>
        <AppText style={styles.title}>{t(title)}</AppText>
        <AppText style={styles.body}>{t(body)}</AppText>
        <BusyButton
          label={t(button)}
          busy={turningOn}
          onPress={kind === 'syncOff' ? turnOn : allow}
          style={styles.button}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 14,
    marginVertical: 8,
    padding: 14,
    borderRadius: 16,
    backgroundColor: colors.bgSecondary,
  },
  sign: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.accentSoft,
  },
  words: { flex: 1, minWidth: 0 },
  title: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
  body: { ...textStyles.note, color: colors.textSecondary },
  button: { minHeight: 38, marginTop: 10, borderRadius: 11 },
})
