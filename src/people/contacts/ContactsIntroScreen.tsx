import { router } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { markIntro } from '@/messaging/people/contactsFile'
import { useContacts } from '@/messaging/people/contactsStore'
import { askPermission } from '@/messaging/people/phoneBookSync'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { leaveScreen } from '@/ui/leaveScreen'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useInFront } from '@/ui/useInFront'
import { Pose } from '../Pose'

const DENIED_MS = 4500

/** Explains what the phone book is read for, and takes the user's answer. */
export function ContactsIntroScreen() {
  const insets = useSafeAreaInsets()
  const { busy, accept, postpone } = useIntroAnswer()
  return (
    <View style={[styles.screen, { paddingTop: insets.top, paddingBottom: insets.bottom + 16 }]}>
      <ScrollView contentContainerStyle={styles.words}>
        <Pose name="phone" size={176} />
        <AppText accessibilityRole="header" style={styles.title}>
          {t('contacts.introTitle')}
        </AppText>
        <AppText style={styles.why}>{t('contacts.introWhy')}</AppText>
        <View style={[styles.card, readingRow()]}>
          <Icon name="lock" size={18} color={colors.accent} />
          <AppText style={styles.lock}>{t('contacts.introLock')}</AppText>
        </View>
      </ScrollView>
      <View style={styles.buttons}>
        <BusyButton
          label={t('contacts.continue')}
          busy={busy}
          onPress={() => void accept()}
          style={[styles.button, busy && styles.busy]}
        />
        <BusyButton
          look="quiet"
          label={t('contacts.later')}
          disabled={busy}
          onPress={postpone}
          style={styles.button}
        />
      </View>
    </View>
  )
}

/** How many of these pages there are. */
let pages = 0

/** Every way out of the page is an answer, and it belongs to whoever saw the page. */
function useIntroAnswer() {
  const [userId] = useState(() => useChat.getState().user?.id ?? 0)
  const [busy, setBusy] = useState(false)
  const answered = useRef(false)
  const isInFront = useInFront()

  useEffect(() => {
    pages += 1
    return () => {
      pages -= 1
      if (answered.current || !userId) return
      // In another language the page is made anew: nobody has left it.
      setTimeout(() => {
        if (pages === 0) markIntro(userId, 'later')
      })
    }
  }, [userId])

  const accept = async () => {
    if (answered.current || !userId) return
    answered.current = true
    setBusy(true)
    const isCurrent = sessionGuard()
    const permission = await askPermission()
    markIntro(userId, 'done')
    if (!isCurrent()) return
    useContacts.setState({ permission, consented: true })
    if (permission !== 'granted') toast(t('contacts.denied'), 'ℹ️', DENIED_MS)
    if (!isInFront()) return
    if (permission === 'granted') router.replace('/contacts-found')
    else leaveScreen()
  }

  const postpone = () => {
    if (answered.current) return
    answered.current = true
    if (userId) markIntro(userId, 'later')
    leaveScreen()
  }
  return { busy, accept, postpone }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  words: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  title: {
    ...textStyles.display,
    maxWidth: 420,
    marginTop: 16,
    color: colors.textHeading,
    textAlign: 'center',
  },
  why: { ...textStyles.body, maxWidth: 420, marginTop: 8, color: colors.textSecondary, textAlign: 'center' },
  card: {
    maxWidth: 420,
    alignItems: 'center',
    gap: 12,
    marginTop: 20,
    padding: 14,
    borderRadius: 16,
    backgroundColor: colors.bgSecondary,
  },
  lock: { ...textStyles.note, flex: 1, color: colors.textSecondary },
  buttons: { width: '100%', maxWidth: 460, alignSelf: 'center', gap: 10, paddingHorizontal: 20 },
  button: { height: 50, borderRadius: 14 },
  busy: { opacity: 0.7 },
})
