import { useEffect, useState } from 'react'
import { StyleSheet, Text, TextInput, View } from 'react-native'
import { contactsChanged } from '@/accounts/accountRecord'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles, formDir } from '@/auth/authStyles'
import { CodeField } from '@/auth/CodeField'
import { PasswordInput } from '@/auth/PasswordInput'
import { ResendLine } from '@/auth/ResendLine'
import { useCodeEntry } from '@/auth/useCodeEntry'
import { useCountdown } from '@/auth/useCountdown'
import type { Challenge, ContactFields, ContactState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { formErrorText } from '@/core/service/serverErrorText'
import { dirStyle, isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { Reveal } from '@/ui/motion/Reveal'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useLatest } from '@/ui/useLatest'

const RESEND_S = 60

interface ContactFormProps {
  autoFocus?: boolean
  onDone?: (reply: ContactFields) => void
  /** Hears whether the form waits for a code. */
  onChallenge?: (waiting: boolean) => void
}

const myId = () => useChat.getState().user?.id

/** Adds a mobile number to the signed-in account, and confirms it with a texted code. */
export function ContactForm({ autoFocus = true, onDone, onChallenge }: ContactFormProps) {
  const [state, setState] = useState<ContactState | null>(null)
  const [phone, setPhone] = useState('')
  const [password, setPassword] = useState('')
  const [passwordNeeded, setPasswordNeeded] = useState(false)
  const [challenge, setChallenge] = useState<Challenge | null>(null)
  const [error, setError] = useState<string | null>(null)
  const { busy, run } = useBusy()
  const entry = useCodeEntry((code) => void confirm(code))
  const resend = useCountdown()

  useEffect(() => {
    let shown = true
    const id = myId()
    const take = (reply: ContactState) => {
      if (!shown) return
      setState(reply)
      setPasswordNeeded(!(Number(reply.freshForS) > 0))
      contactsChanged(reply, id)
    }
    // Without an answer the form is open all the same.
    api.contactState().then(take, () => undefined)
    return () => {
      shown = false
    }
  }, [])

  const waiting = challenge !== null
  const tellChallenge = useLatest((isWaiting: boolean) => onChallenge?.(isWaiting))
  useEffect(() => {
    tellChallenge(waiting)
    return () => tellChallenge(false)
  }, [waiting, tellChallenge])

  function refused(failure: unknown): void {
    if (failure instanceof ApiError) {
      if (failure.retryAfterS) resend.start(failure.retryAfterS)
      if (failure.code === 'reauth_required') setPasswordNeeded(true)
    }
    setError(formErrorText(failure))
  }

  const send = () =>
    run(async () => {
      if (!phone.trim()) return
      if (passwordNeeded && !password) {
        setError(t('account.passwordNeeded'))
        return
      }
      setError(null)
      try {
        const reply = await api.contactStart(phone.trim(), passwordNeeded ? password : undefined)
        setChallenge(reply)
        entry.clear()
        resend.start(reply.resendInS || RESEND_S)
      } catch (failure) {
        refused(failure)
      }
    })

  const confirm = (code: string) =>
    run(async () => {
      if (!challenge) return
      setError(null)
      const id = myId()
      try {
        const reply = await api.contactVerify(challenge.challengeId, code)
        toast(t('account.saved'), '✅')
        contactsChanged(reply, id)
        onDone?.(reply)
      } catch (failure) {
        refused(failure)
        entry.askAgain()
      }
    })

  function change(): void {
    resend.stop()
    setChallenge(null)
    entry.clear()
    setError(null)
  }

  const direction = dirStyle(formDir())

  if (challenge) {
    return (
      <>
        <Text style={[authStyles.note, styles.sent, direction]}>
          {t('account.codeSent', { to: isolateLtr(challenge.to) })}
        </Text>
        <CodeField {...entry.field} first busy={busy} />
        <AuthError text={error} />
        <AuthButton
          label={t('common.confirm')}
          icon={<Icon name="key" size={18} color={authColors.onButton} />}
          busy={busy}
          disabled={!entry.isWhole}
          onPress={() => void confirm(entry.code)}
        />
        <View style={styles.links}>
          <AuthLink label={t('account.change')} onPress={change} />
          <ResendLine wait={resend.wait} onResend={() => void send()} disabled={busy} />
        </View>
      </>
    )
  }

  const editable = state === null || state.channels?.phone === true
  return (
    <>
      <AuthRow first label={t('account.phone')} icon="device" value={phone}>
        {(input) => (
          <TextInput
            {...input}
            autoFocus={autoFocus}
            onChangeText={setPhone}
            blurOnSubmit={softKeyboard.isUsed()}
            onSubmitEditing={() => void send()}
            editable={editable}
            keyboardType="phone-pad"
            autoComplete="tel"
            textContentType="telephoneNumber"
            returnKeyType="send"
            placeholder={t('auth.phonePh')}
          />
        )}
      </AuthRow>
      <Reveal grows visible={passwordNeeded && editable}>
        <AuthRow label={t('account.currentPassword')} icon="lock" value={password}>
          {(input) => (
            <PasswordInput
              {...input}
              onChangeText={setPassword}
              onSubmitEditing={() => void send()}
              returnKeyType="send"
              placeholder="••••••••"
            />
          )}
        </AuthRow>
        <Text style={[authStyles.muted, styles.hint, direction]}>{t('account.passwordWhy')}</Text>
      </Reveal>
      <Reveal grows visible={!editable}>
        <Text style={[authStyles.muted, styles.hint, direction]}>{t('account.unavailable')}</Text>
      </Reveal>
      <AuthError text={error} />
      <AuthButton
        label={t('account.sendCode')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        disabled={!editable || !phone.trim()}
        onPress={() => void send()}
      />
    </>
  )
}

const styles = StyleSheet.create({
  sent: { marginBottom: 16, textAlign: 'center' },
  hint: { marginTop: 8 },
  links: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 8 },
})
