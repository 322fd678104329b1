import { type Ref, useRef, useState } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthField, AuthLabel } from '@/auth/AuthField'
import { AuthNote } from '@/auth/AuthNote'
import { codeStyle } from '@/auth/authStyles'
import { CodeField } from '@/auth/CodeField'
import { refusalOf } from '@/auth/removalRules'
import { cleanRecoveryCode, type GateStep, recoveryComplete, twoFactorEnds } from '@/auth/signInRules'
import { cleanCode } from '@/core/accountGate'
import { api } from '@/core/api'
import { getLang } from '@/i18n/language'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/softKeyboard'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { type FlowKit, type GateProps, useFlowBusy } from './flowKit'

const CODE_LENGTH = 6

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
  const [recovery, setRecovery] = useState(false)
  const [value, setValue] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [focused, setFocused] = useState(false)
  const input = useRef<TextInput>(null)
  const isWhole = (code: string) => (recovery ? recoveryComplete(code) : code.length === CODE_LENGTH)

  function tryAgain(text: string): void {
    setError(text)
    setValue('')
    // The field takes the focus only once it can be written in again.
    setTimeout(() => input.current?.focus())
  }

  async function send(code: string): Promise<void> {
    setError(null)
    try {
      const reply = await api.twoFactorLogin(step.ticket, recovery ? { recoveryCode: code } : { code })
      setError((await kit.finish(reply, opts)) ?? null)
    } catch (failure) {
      if (!kit.mounted() || kit.takeGate(failure, opts)) return
      if (twoFactorEnds(failure)) onDone(endText(failure, kit))
      else tryAgain(kit.errorText(failure))
    }
  }

  function submit(code = value): void {
    if (isWhole(code)) void run(() => send(code))
    else if (!recovery) setError(t('auth.codeLength'))
  }

  function typeCode(text: string): void {
    const code = cleanCode(text)
    setError(null)
    setValue(code)
    if (code.length < CODE_LENGTH || value.length === CODE_LENGTH) return
    softKeyboard.hide()
    submit(code)
  }

  function switchKind(): void {
    setRecovery(!recovery)
    setValue('')
    setError(null)
  }

  const focus = { focused, onFocus: () => setFocused(true), onBlur: () => setFocused(false) }
  return (
    <>
      <AuthNote
        tone="violet"
        icon={recovery ? 'help' : 'shield'}
        text={t(recovery ? 'twofa.loginRecoveryInfo' : 'twofa.loginInfo')}
      />
      {recovery ? (
        <RecoveryField
          {...focus}
          inputRef={input}
          value={value}
          busy={busy}
          onChange={(text) => {
            setError(null)
            setValue(cleanRecoveryCode(text))
          }}
          onSubmit={() => submit()}
        />
      ) : (
        <CodeField
          {...focus}
          first
          inputRef={input}
          label={t('twofa.codeLabel')}
          sms={false}
          value={value}
          busy={busy}
          onChange={typeCode}
        />
      )}
      <AuthError text={error} />
      <AuthButton
        label={t('twofa.loginVerify')}
        icon={<Icon name="shield-check" size={18} color={authColors.onButton} />}
        busy={busy}
        disabled={!isWhole(value)}
        onPress={() => submit()}
      />
      <AuthLink
        label={t(recovery ? 'twofa.useAppCode' : 'twofa.useRecovery')}
        disabled={busy}
        onPress={switchKind}
      />
    </>
  )
}

interface RecoveryFieldProps {
  value: string
  busy: boolean
  inputRef: Ref<TextInput>
  focused: boolean
  onFocus: () => void
  onBlur: () => void
  onChange: (text: string) => void
  onSubmit: () => void
}

function RecoveryField({ value, busy, inputRef, focused, onChange, onSubmit, ...focus }: RecoveryFieldProps) {
  return (
    <>
      <AuthLabel first icon={<Icon name="help" size={15} color={colors.textSecondary} />}>
        {t('twofa.recoveryLabel')}
      </AuthLabel>
      <AuthField
        focused={focused}
        caret={value.length}
        icon={<Icon name="key" size={18} color={colors.textMuted} />}
      >
        <TextInput
          {...focus}
          ref={inputRef}
          autoFocus
          value={value}
          onChangeText={onChange}
          onSubmitEditing={onSubmit}
          editable={!busy}
          maxLength={11}
          returnKeyType="go"
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          autoComplete="off"
          keyboardType="visible-password"
          placeholder="xxxxx-xxxxx"
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('twofa.recoveryLabel')}
          style={[codeStyle(), styles.recovery]}
        />
      </AuthField>
    </>
  )
}

const styles = StyleSheet.create({
  recovery: { letterSpacing: 2 },
})
