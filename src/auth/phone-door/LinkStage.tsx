import { useRef, useState } from 'react'
import { StyleSheet, type TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { AuthRow } from '@/auth/AuthRow'
import { useFlowBusy } from '@/auth/flow/flowKit'
import { IdentifierInput } from '@/auth/IdentifierInput'
import { PasswordInput } from '@/auth/PasswordInput'
import { refusalOf } from '@/auth/refusal'
import { looksLikeNumber } from '@/auth/signInRules'
import { VerifiedNumber } from '@/auth/VerifiedNumber'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { t } from '@/i18n/text'
import type { DoorTexts, PhoneStageProps } from './phoneStageProps'
import { ticketGone } from './ticketGone'

/** Adds the confirmed number to an account that its owner signs in to. */
export function LinkStage(props: PhoneStageProps) {
  const { flow, dispatch, go, kit, texts, onTexts, onUsePassword } = props
  const { ticket, message } = flow
  const { identifier, password } = texts
  const { busy, run } = useFlowBusy(kit)
  /** The account has a number already, and is entered without this one. */
  const [isFull, setIsFull] = useState(false)
  const passwordInput = useRef<TextInput>(null)

  function tell(text: string | null): void {
    setIsFull(false)
    dispatch({ type: 'told', message: text })
  }
  function type(change: Partial<DoorTexts>): void {
    tell(null)
    onTexts(change)
  }

  function textOf(failure: unknown): string {
    const isWrong = failure instanceof ApiError && failure.status === 401 && !failure.code
    if (!isWrong) return kit.errorText(failure)
    return t(looksLikeNumber(identifier) ? 'auth.linkWrongNumber' : 'auth.linkWrong')
  }

  const link = () =>
    void run(async () => {
      if (!ticket) return
      if (!identifier.trim() || !password) return tell(t('auth.fillBoth'))
      tell(null)
      const opts = { password, linked: true }
      try {
        const reply = await api.phoneLink(ticket.signupTicket, identifier.trim(), password)
        tell((await kit.finish(reply, opts)) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure, opts) || ticketGone(failure, dispatch)) return
        if (refusalOf(failure).code === 'account_has_phone') setIsFull(true)
        else tell(textOf(failure))
      }
    })

  return (
    <>
      <VerifiedNumber phone={ticket?.phone} onEdit={() => go('phone')} />
      <AuthNote tone="violet" icon="link" text={t('auth.linkInfo')} style={styles.note} />
      <AuthRow first label={t('auth.identifier')} icon="user" value={identifier}>
        {(input) => (
          <IdentifierInput
            {...input}
            autoFocus
            editable={!busy}
            onChangeText={(text) => type({ identifier: text })}
            returnKeyType="next"
            onSubmitEditing={() => passwordInput.current?.focus()}
          />
        )}
      </AuthRow>
      <AuthRow label={t('login.password')} icon="lock" value={password}>
        {(input) => (
          <PasswordInput
            {...input}
            ref={passwordInput}
            editable={!busy}
            onChangeText={(text) => type({ password: text })}
            placeholder="••••••••"
            returnKeyType="go"
            onSubmitEditing={link}
          />
        )}
      </AuthRow>
      {isFull ? (
        <AuthNote
          tone="red"
          icon="warning"
          text={t('auth.linkHasPhone')}
          action={{ label: t('auth.linkUsePassword'), onPress: () => onUsePassword(identifier.trim()) }}
          style={styles.refusal}
        />
      ) : (
        <AuthError text={message} />
      )}
      <AuthButton label={t('auth.linkBtn')} busy={busy} onPress={link} />
      <AuthLink label={t('common.back')} disabled={busy} onPress={() => go('choice')} />
    </>
  )
}

const styles = StyleSheet.create({
  note: { marginTop: 18 },
  refusal: { marginTop: 18, marginBottom: 0 },
})
