import { useRef, useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { AuthRow } from '@/auth/AuthRow'
import { codeStyle } from '@/auth/authStyles'
import { CodeField } from '@/auth/CodeField'
import { type FlowKit, type GateProps, useFlowBusy } from '@/auth/flow/flowKit'
import { refusalOf } from '@/auth/refusal'
import { cleanRecoveryCode, type GateStep, recoveryComplete, twoFactorEnds } from '@/auth/signInRules'
import { useCodeEntry } from '@/auth/useCodeEntry'
import { api } from '@/core/service/api'
import type { SecondFactor } from '@/core/service/apiAccount'
import { getLang } from '@/i18n/language'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { oncePressed } from '@/ui/oncePressed'

function endText(failure: unknown, kit: FlowKit): string {
  const lastTry = refusalOf(failure).code === 'two_factor_wrong' && getLang() === 'en'
  return lastTry ? t('auth.err.two_factor_wrong_last') : kit.errorText(failure)
}

/** Asks for the code of the authenticator app, or for one of the recovery codes. */
export function TwoFactorForm({
  step,
  opts,
  kit,
  onDone,
}: GateProps<Extract<GateStep, { kind: 'twoFactor' }>>) {
  const { busy, run } = useFlowBusy(kit)
  const [byRecovery, setByRecovery] = useState(false)
  const [recoveryCode, setRecoveryCode] = useState('')
  const [error, setError] = useState<string | null>(null)
  const recoveryInput = useRef<TextInput>(null)
  const entry = useCodeEntry(
    (code) => send({ code }),
    () => setError(null),
  )

  function askAgain(): void {
    if (!byRecovery) return entry.askAgain()
    setRecoveryCode('')
    // The field takes the focus only once it can be written in again.
    setTimeout(() => recoveryInput.current?.focus())
  }

  const send = (factor: SecondFactor) =>
    void run(async () => {
      setError(null)
      try {
        const reply = await api.twoFactorLogin(step.ticket, factor)
        setError((await kit.finish(reply, opts)) ?? null)
      } catch (failure) {
        if (!kit.mounted() || kit.takeGate(failure, opts)) return
        if (twoFactorEnds(failure)) return onDone(endText(failure, kit))
        setError(kit.errorText(failure))
        askAgain()
      }
    })

  const isWhole = byRecovery ? recoveryComplete(recoveryCode) : entry.isWhole
  function submit(): void {
    if (isWhole) send(byRecovery ? { recoveryCode } : { code: entry.code })
  }

  function switchKind(): void {
    setByRecovery(!byRecovery)
    setRecoveryCode('')
    entry.clear()
    setError(null)
  }

  return (
    <>
      <AuthNote
        tone="violet"
        icon={byRecovery ? 'help' : 'shield'}
        text={t(byRecovery ? 'twofa.loginRecoveryInfo' : 'twofa.loginInfo')}
      />
      {byRecovery ? (
        <AuthRow first label={t('twofa.recoveryLabel')} icon="help" value={recoveryCode}>
          {(input) => (
            <TextInput
              {...input}
              ref={recoveryInput}
              autoFocus
              onChangeText={(text) => {
                setError(null)
                setRecoveryCode(cleanRecoveryCode(text))
              }}
              onSubmitEditing={submit}
              editable={!busy}
              returnKeyType="go"
              autoCapitalize="none"
              autoCorrect={false}
              spellCheck={false}
              autoComplete="off"
              keyboardType="visible-password"
              placeholder="xxxxx-xxxxx"
              style={[codeStyle(), styles.recovery]}
            />
          )}
        </AuthRow>
      ) : (
        <CodeField {...entry.field} first label={t('twofa.codeLabel')} sms={false} busy={busy} />
      )}
      <AuthError text={error} />
      <AuthButton
        label={t('twofa.loginVerify')}
        icon={<Icon name="shield-check" size={18} color={authColors.onButton} />}
        busy={busy}
        disabled={!isWhole}
        onPress={submit}
      />
      <AuthLink
        label={t(byRecovery ? 'twofa.useAppCode' : 'twofa.useRecovery')}
        disabled={busy}
        onPress={oncePressed(switchKind)}
      />
    </>
  )
}

const styles = StyleSheet.create({
  recovery: { letterSpacing: 2 },
})
