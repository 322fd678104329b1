import { useRef } from 'react'
import { StyleSheet, Text, TextInput } from 'react-native'
import { authColors } from '@/auth/authColors'
import { AuthRow } from '@/auth/AuthRow'
import { authStyles, formDir } from '@/auth/authStyles'
import { PasswordInput } from '@/auth/PasswordInput'
import { ruleText, USERNAME_MAX, usernameProblem } from '@/auth/signUpRules'
import { StrengthMeter } from '@/auth/StrengthMeter'
import { LIMITS } from '@/core/protocol'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { NEW_USERNAME_HINT } from '@/platform/autofill'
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
  return (
    <>
      <AuthRow first={nameFirst} label={nameLabel} icon="user" value={form.name}>
        {(input) => (
          <TextInput
            {...input}
            editable={!busy}
            onChangeText={form.setName}
            maxLength={LIMITS.displayName}
            autoComplete="name"
            textContentType="name"
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => usernameInput.current?.focus()}
            placeholder={namePh}
            style={[authStyles.input, dirStyle(detectDirection(form.name, formDir()))]}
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
            submitBehavior="submit"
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
              ? { returnKeyType: 'next', submitBehavior: 'submit', onSubmitEditing: afterPassword }
              : { returnKeyType: 'go', onSubmitEditing: onSubmit })}
          />
        )}
      </AuthRow>
      <StrengthMeter password={form.password} username={form.username} hint={t('auth.passwordHint')} />
      <BirthDateField birth={form.birth} busy={busy} />
    </>
  )
}

function usernameLine({ username, check }: Pick<AccountForm, 'username' | 'check'>) {
  if (!username) return { text: t('auth.usernameHint'), color: colors.textMuted }
  const problem = ruleText(usernameProblem(username)) ?? check.text
  if (problem) return { text: problem, color: authColors.broken }
  if (check.state === 'checking') return { text: t('auth.checking'), color: colors.textMuted }
  if (check.state === 'free') return { text: t('auth.usernameFree'), color: colors.accent }
  return null
}

function UsernameLine(form: Pick<AccountForm, 'username' | 'check'>) {
  const line = usernameLine(form)
  if (!line) return null
  return (
    <Text
      accessibilityLiveRegion="polite"
      style={[authStyles.muted, styles.line, dirStyle(formDir()), { color: line.color }]}
    >
      {line.text}
    </Text>
  )
}

const styles = StyleSheet.create({
  line: { marginTop: 8 },
})
