import { StyleSheet, TextInput, View } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles } from '@/auth/authStyles'
import { CodeField } from '@/auth/CodeField'
import { PasswordInput } from '@/auth/PasswordInput'
import { ResendLine } from '@/auth/ResendLine'
import type { Challenge } from '@/core/protocol'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { Reveal } from '@/ui/motion/Reveal'
import { AppText } from '@/ui/text/AppText'
import { type NumberFlow, type NumberFlowEvents, useNumberFlow } from './useNumberFlow'

interface ContactFormProps extends NumberFlowEvents {
  autoFocus?: boolean
}

/** Asks for a mobile number, and then for the code that was texted to it. */
export function ContactForm({ autoFocus = true, ...events }: ContactFormProps) {
  const flow = useNumberFlow(events)
  const { challenge } = flow
  return challenge ? (
    <CodeStep flow={flow} challenge={challenge} />
  ) : (
    <NumberStep flow={flow} autoFocus={autoFocus} />
  )
}

function CodeStep({ flow, challenge }: { flow: NumberFlow; challenge: Challenge }) {
  const { entry, confirm, change, send, error, busy } = flow
  return (
    <>
      <AppText style={[authStyles.note, styles.sent]}>
        {t('account.codeSent', { to: isolateLtr(challenge.to) })}
      </AppText>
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
        <ResendLine wait={flow.resendWait} onResend={() => void send()} disabled={busy} />
      </View>
    </>
  )
}

function NumberStep({ flow, autoFocus }: { flow: NumberFlow; autoFocus: boolean }) {
  const { isOpen, phone, password, passwordNeeded, send, error, busy } = flow
  const hint = [authStyles.muted, styles.hint]
  return (
    <>
      <AuthRow first label={t('account.phone')} icon="device" value={phone}>
        {(input) => (
          <TextInput
            {...input}
            autoFocus={autoFocus}
            onChangeText={flow.setPhone}
            blurOnSubmit={softKeyboard.isUsed()}
            onSubmitEditing={() => void send()}
            editable={isOpen}
            keyboardType="phone-pad"
            autoComplete="tel"
            textContentType="telephoneNumber"
            returnKeyType="send"
            placeholder={t('auth.phonePh')}
          />
        )}
      </AuthRow>
      <Reveal grows visible={passwordNeeded && isOpen}>
        <AuthRow label={t('account.currentPassword')} icon="lock" value={password}>
          {(input) => (
            <PasswordInput
              {...input}
              onChangeText={flow.setPassword}
              onSubmitEditing={() => void send()}
              returnKeyType="send"
              placeholder="••••••••"
            />
          )}
        </AuthRow>
        <AppText style={hint}>{t('account.passwordWhy')}</AppText>
      </Reveal>
      <Reveal grows visible={!isOpen}>
        <AppText style={hint}>{t('account.unavailable')}</AppText>
      </Reveal>
      <AuthError text={error} />
      <AuthButton
        label={t('account.sendCode')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        disabled={!isOpen || !phone.trim()}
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
