import { useRef } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles } from '@/auth/authStyles'
import { EmailInput } from '@/auth/EmailInput'
import { cleanEmail } from '@/auth/emailRules'
import { useFlowBusy } from '@/auth/flow/flowKit'
import { AccountFields } from '@/auth/sign-up/AccountFields'
import { LIMITS } from '@/core/protocol'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import type { DoorTexts, PhoneStageProps } from './phoneStageProps'

/** Makes an account without an Iranian number, which an administrator approves. */
export function AbroadStage(props: PhoneStageProps) {
  const { flow, dispatch, go, kit, texts, onTexts, form, onUsePassword } = props
  const { note, email } = texts
  const { busy, run } = useFlowBusy(kit)
  const noteInput = useRef<TextInput>(null)
  const emailInput = useRef<TextInput>(null)

  const tell = (message: string | null) => dispatch({ type: 'told', message })
  function type(change: Partial<DoorTexts>): void {
    tell(null)
    onTexts(change)
  }

  const request = () =>
    void run(async () => {
      tell(null)
      if (!form.mayBeSent()) return
      if (note.trim().length < LIMITS.abroadNoteMin) return tell(t('account.abroadNoteNeeded'))
      const address = cleanEmail(email)
      if (!address) return tell(t('auth.abroadEmailNeeded'))
      const { password } = form
      try {
        const reply = await form.register({ abroad: true, abroadNote: note.trim(), abroadEmail: address })
        tell((await kit.finish(reply, { password, toast: t('account.abroadSent') })) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure)) return
        const text = kit.errorText(failure)
        if (!form.takeRefusal(failure, text)) tell(text)
      }
    })

  return (
    <>
      <AuthNote tone="amber" icon="globe" text={t('auth.abroadInfo')} />
      <AccountFields
        form={form}
        busy={busy}
        nameLabel={t('auth.yourName')}
        namePh={t('auth.yourNamePh')}
        onSubmit={request}
        afterPassword={() => noteInput.current?.focus()}
      />
      <AuthRow label={t('account.abroadNote')} icon="edit" value={note}>
        {(input) => (
          <TextInput
            {...input}
            ref={noteInput}
            editable={!busy}
            onChangeText={(text) => type({ note: text })}
            maxLength={LIMITS.abroadNote}
            returnKeyType="next"
            blurOnSubmit={false}
            onSubmitEditing={() => emailInput.current?.focus()}
            placeholder={t('account.abroadNotePh')}
            style={[authStyles.input, dirStyle(fieldDir(note))]}
          />
        )}
      </AuthRow>
      <AuthRow label={t('auth.abroadEmail')} icon="mail" value={email}>
        {(input) => (
          <EmailInput
            {...input}
            ref={emailInput}
            editable={!busy}
            onChangeText={(text) => type({ email: text })}
            returnKeyType="send"
            onSubmitEditing={request}
          />
        )}
      </AuthRow>
      <AppText style={[authStyles.muted, styles.hint]}>{t('auth.abroadEmailHint')}</AppText>
      <AuthError text={flow.message} />
      <AuthButton
        label={t('account.abroadSubmit')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={request}
      />
      <AppText style={[authStyles.muted, styles.signIn]}>
        {t('auth.haveAccountSignIn')}{' '}
        <AppText
          accessibilityRole="link"
          onPress={() => !kit.busy && onUsePassword()}
          style={authStyles.footerLink}
        >
          {t('auth.withPassword')}
        </AppText>
      </AppText>
      <AuthLink label={t('auth.backToPhone')} disabled={busy} onPress={() => go('phone')} />
    </>
  )
}

const styles = StyleSheet.create({
  hint: { marginTop: 8 },
  signIn: { marginTop: 14, textAlign: 'center' },
})
