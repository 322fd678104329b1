import { useEffect, useRef } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { authColors } from '@/auth/authColors'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles } from '@/auth/authStyles'
import { PasswordInput } from '@/auth/PasswordInput'
import { ruleText, USERNAME_MAX, usernameProblem } from '@/auth/signUpRules'
import { StrengthMeter } from '@/auth/StrengthMeter'
import { LIMITS } from '@/core/protocol'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { NEW_USERNAME_HINT } from '@/platform/keyboard/autofill'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { haptic } from '@/ui/haptics'
import { AppText } from '@/ui/text/AppText'
import { colors } from '@/ui/theme'
import { BirthDateField } from './BirthDateField'
import type { AccountForm } from './useAccountForm'

interface AccountFieldsProps {
  form: AccountForm
  busy: boolean
  nameLabel: string
  namePh: string
  /** The name is the first row of its stage. */
  nameFirst?: boolean
  onSubmit: () => void
  /** The form goes on after the password. */
  afterPassword?: () => void
}

/** Name, username, password and date of birth. */
export function AccountFields(props: AccountFieldsProps) {
  const { form, busy, nameLabel, namePh, nameFirst = true, onSubmit, afterPassword } = props
  const usernameInput = useRef<TextInput>(null)
  const passwordInput = useRef<TextInput>(null)
  const { fault } = form
  useEffect(() => {
    if (fault) haptic('error')
    const input = fault?.field === 'username' ? usernameInput : passwordInput
    if (!fault || fault.field === 'birth') return
    // The field takes the focus only once it can be written in again.
    const timer = setTimeout(() => input.current?.focus())
    return () => clearTimeout(timer)
  }, [fault])
  return (
    <>
      <AuthRow first={nameFirst} label={nameLabel} icon="user" value={form.name}>
        {(input) => (
          <TextInput
            {...input}
            autoFocus={!softKeyboard.isUsed()}
            editable={!busy}
            onChangeText={form.setName}
            maxLength={LIMITS.displayName}
            autoComplete="name"
            textContentType="name"
            returnKeyType="next"
            blurOnSubmit={false}
            onSubmitEditing={() => usernameInput.current?.focus()}
            placeholder={namePh}
            style={[authStyles.input, dirStyle(fieldDir(form.name))]}
          />
        )}
      </AuthRow>
      <AuthRow label={t('auth.username')} icon="at" value={form.username}>
        {(input) => (
          <TextInput
            {...input}
            ref={usernameInput}
            editable={!busy}
            onChangeText={form.setUsername}
            maxLength={USERNAME_MAX}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            autoComplete={NEW_USERNAME_HINT}
            textContentType="username"
            keyboardType="visible-password"
            returnKeyType="next"
            blurOnSubmit={false}
            onSubmitEditing={() => passwordInput.current?.focus()}
            placeholder="username"
          />
        )}
      </AuthRow>
      <UsernameLine {...form} />
      <AuthRow label={t('auth.password')} icon="lock" value={form.password}>
        {(input) => (
          <PasswordInput
            {...input}
            ref={passwordInput}
            editable={!busy}
            onChangeText={form.setPassword}
            autoComplete="new-password"
            placeholder={t('auth.passwordPh')}
            {...(afterPassword
              ? { returnKeyType: 'next', blurOnSubmit: false, onSubmitEditing: afterPassword }
              : { returnKeyType: 'go', onSubmitEditing: onSubmit })}
          />
        )}
      </AuthRow>
      {fault?.field === 'password' ? (
        <FieldLine text={fault.text} color={authColors.broken} />
      ) : (
        <StrengthMeter password={form.password} username={form.username} hint={t('auth.passwordHint')} />
      )}
      <BirthDateField birth={form.birth} busy={busy} />
    </>
  )
}

function UsernameLine({ username, check, fault }: Pick<AccountForm, 'username' | 'check' | 'fault'>) {
  const refusal = fault?.field === 'username' ? fault.text : null
  const problem = refusal ?? (username ? (ruleText(usernameProblem(username)) ?? check.text) : null)
  if (problem) return <FieldLine text={problem} color={authColors.broken} />
  if (!username) return <FieldLine text={t('auth.usernameHint')} color={colors.textMuted} />
  if (check.state === 'checking') return <FieldLine text={t('auth.checking')} color={colors.textMuted} />
  if (check.state === 'free') return <FieldLine text={t('auth.usernameFree')} color={colors.accent} />
  return null
}

function FieldLine({ text, color }: { text: string; color: string }) {
  return (
    <AppText accessibilityLiveRegion="polite" style={[authStyles.muted, styles.line, { color }]}>
      {text}
    </AppText>
  )
}

const styles = StyleSheet.create({
  line: { marginTop: 8 },
})
