import { router, useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import type { Contact } from '@/core/protocol'
import { api } from '@/core/service/api'
import { sessionGuard } from '@/core/session/sessionGuard'
import { dirStyle, isolateLtr, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { contactRefusal } from '@/messaging/people/contactListRules'
import { useContacts } from '@/messaging/people/contactsStore'
import { NAME_MAX, normalizeIranMobile, type PhoneKey } from '@/messaging/people/phoneBookRules'
import { BusyButton } from '@/ui/BusyButton'
import { FormField } from '@/ui/fields/FormField'
import { FormScroll } from '@/ui/fields/FormScroll'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { goBackOr } from '@/ui/leaveScreen'
import { PageHeader } from '@/ui/PageHeader'
import { AppText } from '@/ui/text/AppText'
import { EmptyText } from '@/ui/text/EmptyText'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useInFront } from '@/ui/useInFront'
import { useWhenInFront } from '@/ui/useWhenInFront'
import { inviteFlow } from './inviteFlow'

const PHONE_MAX = 20

const leave = () => goBackOr(() => router.replace('/contacts'))

/** Saves a number under a name of the user's own, or renames a saved one. */
export function ContactEditScreen() {
  const insets = useSafeAreaInsets()
  const { id } = useLocalSearchParams<{ id?: string }>()
  const contact = useContacts(({ rows }) => rows.find((row) => String(row.id) === id))
  const isGone = id !== undefined && !contact
  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader title={t(id === undefined ? 'contacts.add' : 'contacts.edit')} onBack={leave} />
      {isGone ? (
        <EmptyText style={styles.gone}>{t('contacts.gone')}</EmptyText>
      ) : (
        <ContactForm contact={contact} />
      )}
    </View>
  )
}

function ContactForm({ contact }: { contact: Contact | undefined }) {
  // Both go out together, and the one left alone here may have changed on another device.
  const [typedFirst, setFirstName] = useState<string | null>(null)
  const [typedLast, setLastName] = useState<string | null>(null)
  const firstName = typedFirst ?? contact?.firstName ?? ''
  const lastName = typedLast ?? contact?.lastName ?? ''
  const [phone, setPhone] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [stranger, setStranger] = useState<PhoneKey | null>(null)
  const { busy, run } = useBusy()
  const isInFront = useInFront()
  const [isDone, setDone] = useState(false)
  useWhenInFront(isDone, leave)
  const edit = (set: (text: string) => void) => (text: string) => {
    setError(null)
    set(text)
  }

  /** Gives the number that was added, when nobody on the service has it. */
  const send = async (key: PhoneKey | null): Promise<PhoneKey | null> => {
    const names = { firstName: firstName.trim(), lastName: lastName.trim() }
    if (contact) await api.contacts.edit(contact.id, names)
    if (contact || !key) return null
    const added = await api.contacts.add({ phone: key, ...names })
    return added.contact?.userId === null ? key : null
  }

  const save = async () => {
    if (!firstName.trim() && !lastName.trim()) return setError(t('contacts.nameRequired'))
    const key = contact ? null : normalizeIranMobile(phone)
    if (!contact && !key) return setError(t('contacts.badPhone'))
    setError(null)
    const isCurrent = sessionGuard()
    try {
      const invitee = await send(key)
      await useContacts.getState().load()
      if (!isCurrent()) return
      if (invitee && isInFront()) return setStranger(invitee)
      toast(t(contact ? 'contacts.saved' : 'contacts.added'))
      setDone(true)
    } catch (failure) {
      const { key: text, n } = contactRefusal(failure)
      setError(t(text, { n }))
    }
  }

  /** For the last field. */
  const sending = { returnKeyType: 'done', onSubmitEditing: () => void run(save) } as const

  const invite = async () => {
    setStranger(null)
    if (stranger) await inviteFlow(stranger)
    setDone(true)
  }
  return (
    <FormScroll contentContainerStyle={styles.form}>
      <View style={styles.group}>
        <FormField
          label={t('contacts.firstName')}
          placeholder={t('contacts.firstName')}
          value={firstName}
          onChangeText={edit(setFirstName)}
          editable={!busy}
          maxLength={NAME_MAX}
          autoFocus={!contact}
        />
        <FormField
          label={t('contacts.lastName')}
          placeholder={t('contacts.lastName')}
          value={lastName}
          onChangeText={edit(setLastName)}
          editable={!busy}
          maxLength={NAME_MAX}
          {...(contact && sending)}
        />
        {contact ? (
          <SavedNumber phone={contact.phone} />
        ) : (
          <FormField
            label={t('contacts.phone')}
            placeholder="09…"
            value={phone}
            onChangeText={edit(setPhone)}
            editable={!busy}
            maxLength={PHONE_MAX}
            keyboardType="phone-pad"
            autoComplete="off"
            style={dirStyle('ltr')}
            {...sending}
          />
        )}
      </View>
      <ErrorLine text={error} />
      <BusyButton label={t('contacts.save')} busy={busy} onPress={() => void run(save)} />
      <ConfirmDialog
        visible={stranger !== null}
        title={t('contacts.notOnTavikTitle')}
        message={t('contacts.notOnTavikBody')}
        confirmLabel={t('contacts.invite')}
        cancelLabel={t('common.later')}
        onConfirm={() => void run(invite)}
        onCancel={() => {
          setStranger(null)
          setDone(true)
        }}
      />
    </FormScroll>
  )
}

function SavedNumber({ phone }: { phone: string }) {
  const reading = dirStyle(langDir())
  return (
    <View>
      <AppText style={styles.label}>{t('contacts.phone')}</AppText>
      <OneLine style={[styles.phone, reading]}>{isolateLtr(phone)}</OneLine>
      <AppText style={styles.hint}>{t('contacts.phoneFixed')}</AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  gone: { paddingTop: 64 },
  form: {
    width: '100%',
    maxWidth: 560,
    alignSelf: 'center',
    gap: 14,
    paddingHorizontal: 14,
    paddingTop: 8,
    paddingBottom: 24,
  },
  group: { gap: 14, padding: 14, borderRadius: 16, backgroundColor: colors.bgSecondary },
  label: { ...textStyles.hint, fontFamily: fonts.medium, marginBottom: 6, color: colors.textSecondary },
  phone: { ...textStyles.label, color: colors.textMuted },
  hint: { ...textStyles.note, color: colors.textMuted },
})
