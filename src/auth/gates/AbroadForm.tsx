import { useState } from 'react'
import { StyleSheet, TextInput, View } from 'react-native'
import { contactsChanged } from '@/accounts/accountRecord'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthField } from '@/auth/AuthField'
import { authStyles } from '@/auth/authStyles'
import { EmailInput, EXAMPLE_EMAIL } from '@/auth/EmailInput'
import { cleanEmail } from '@/auth/emailRules'
import { type ContactFields, LIMITS } from '@/core/protocol'
import { api } from '@/core/service/api'
import { formErrorText } from '@/core/service/serverErrorText'
import { dirStyle, fieldDir, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'

interface AbroadFormProps {
  onDone?: (reply: ContactFields) => void
  /** The way back for those who have an Iranian number after all. */
  onCancel?: () => void
}

/** Asks the service's administrators to let an account do without an Iranian number. */
export function AbroadForm({ onDone, onCancel }: AbroadFormProps) {
  const [note, setNote] = useState('')
  const [email, setEmail] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [focused, setFocused] = useState<'note' | 'email' | null>(null)
  const { busy, run } = useBusy()
  const isNoted = note.trim().length >= LIMITS.abroadNoteMin

  const submit = () =>
    run(async () => {
      const address = cleanEmail(email)
      if (!isNoted) return setError(t('account.abroadNoteNeeded'))
      if (!address) return setError(t('auth.abroadEmailNeeded'))
      setError(null)
      const id = useChat.getState().user?.id
      try {
        // An earlier one may have arrived, and only its answer been lost.
        const me = await api.me()
        const reply = me.abroadStatus === 'pending' ? me : await api.abroadRequest(note.trim(), address)
        toast(t('account.abroadSent'), '✅')
        contactsChanged(reply, id)
        onDone?.(reply)
      } catch (failure) {
        setError(formErrorText(failure))
      }
    })

  return (
    <>
      <View style={[styles.why, readingRow()]}>
        <Icon name="globe" size={17} color={colors.accent} />
        <AppText style={[authStyles.note, styles.whyText]}>{t('account.abroadWhy')}</AppText>
      </View>
      <AuthField
        tall
        focused={focused === 'note'}
        icon={<Icon name="edit" size={18} color={colors.textMuted} />}
      >
        <TextInput
          autoFocus
          multiline
          value={note}
          onChangeText={setNote}
          onFocus={() => setFocused('note')}
          onBlur={() => setFocused(null)}
          maxLength={LIMITS.abroadNote}
          placeholder={t('account.abroadNotePh')}
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('account.abroadNote')}
          style={[authStyles.input, authStyles.lines, dirStyle(fieldDir(note))]}
        />
      </AuthField>
      <View style={styles.email}>
        <AuthField
          focused={focused === 'email'}
          icon={<Icon name="mail" size={18} color={colors.textMuted} />}
        >
          <EmailInput
            value={email}
            onChangeText={(text) => {
              setError(null)
              setEmail(text)
            }}
            onFocus={() => setFocused('email')}
            onBlur={() => setFocused(null)}
            returnKeyType="send"
            onSubmitEditing={() => void submit()}
            placeholder={`${t('auth.abroadEmail')} — ${EXAMPLE_EMAIL}`}
            style={[authStyles.input, dirStyle(email ? 'ltr' : langDir())]}
          />
        </AuthField>
      </View>
      <AppText style={[authStyles.muted, styles.hint]}>{t('auth.abroadEmailHint')}</AppText>
      <AuthError text={error} />
      <AuthButton
        label={t('account.abroadSubmit')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        disabled={!isNoted || !email.trim()}
        onPress={() => void submit()}
      />
      {onCancel ? <AuthLink label={t('account.haveIranNumber')} onPress={onCancel} /> : null}
    </>
  )
}

const styles = StyleSheet.create({
  why: { gap: 10, marginBottom: 16 },
  whyText: { flex: 1 },
  email: { marginTop: 12 },
  hint: { marginTop: 8 },
})
