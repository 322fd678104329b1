import { useRef, useState } from 'react'
import { StyleSheet, type TextInput, View } from 'react-native'
import { usernameChanged } from '@/accounts/accountRecord'
import { AuthLabel } from '@/auth/AuthField'
import { refusalOf } from '@/auth/refusal'
import { useUsernameCheck } from '@/auth/sign-up/useUsernameCheck'
import { cleanUsernameInput, USERNAME_MAX, usernameProblem } from '@/auth/signUpRules'
import type { User, UsernameState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { sessionGuard } from '@/core/session/sessionGuard'
import { textOf } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useInFront } from '@/ui/useInFront'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { Card } from '../kit/Card'
import { FormButtons } from '../kit/FormButtons'
import { FormInput } from '../kit/FormInput'
import { PasswordField } from '../kit/PasswordField'
import { dayOf, isSameName, usernameChangeError, usernameHint, type UsernameHint } from './usernameRules'

const TONES: Record<UsernameHint['tone'], string> = {
  ok: colors.accent,
  bad: colors.danger,
  muted: colors.textMuted,
}

interface UsernameFormProps {
  user: User
  state: UsernameState
  onTooSoon: (nextChangeAt: string) => void
}

export function UsernameForm({ user, state, onTooSoon }: UsernameFormProps) {
  const leave = useLeaveScreen()
  const isInFront = useInFront()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [error, setError] = useState<string | null>(null)
  const { busy, run } = useBusy()
  const passwordField = useRef<TextInput>(null)

  const isSame = isSameName(name, user.username)
  const { check, refuse } = useUsernameCheck(isSame ? '' : name, 'uname.taken')
  const hint = usernameHint(name, user.username, check)
  const needsPassword = state.passwordNeeded
  const isNameValid = name !== '' && !isSame && usernameProblem(name) === null && check.state !== 'taken'
  const canSubmit = !busy && isNameValid && (!needsPassword || password !== '')

  function refused(failure: unknown): void {
    const { code, data } = refusalOf(failure)
    if (code === 'username_change_too_soon') {
      const next = textOf(data.nextChangeAt)
      if (next) onTooSoon(next)
    }
    if (code === 'username_taken') refuse(t('uname.taken'))
    if (code === 'wrong_password' || code === 'current_password_required') setPassword('')
    setError(usernameChangeError(failure, dayOf) ?? apiErrorText(failure, t('uname.failed')))
  }

  async function send(): Promise<boolean | void> {
    const isCurrent = sessionGuard()
    setError(null)
    try {
      const reply = await api.changeUsername(name, needsPassword ? password : undefined)
      usernameChanged(reply, user.id)
      toast(t('uname.saved', { name: isolate(`@${reply.user?.username ?? name}`) }), '✅')
      if (isCurrent() && isInFront()) {
        leave()
        return true
      }
      // Another screen lies above: the user finds an empty form below it.
      setName('')
      setPassword('')
    } catch (failure) {
      refused(failure)
    }
  }
  const submit = () => {
    if (canSubmit) void run(send)
  }

  const label = (icon: IconName, text: string) => (
    <AuthLabel first icon={<Icon name={icon} size={15} color={colors.textSecondary} />}>
      {text}
    </AuthLabel>
  )
  return (
    <>
      <Card padded>
        <View style={styles.form}>
          {label('at', t('uname.label'))}
          <FormInput
            direction="ltr"
            value={name}
            onChangeText={(text) => {
              setName(cleanUsernameInput(text))
              setError(null)
            }}
            onSubmitEditing={() => (needsPassword ? passwordField.current?.focus() : submit())}
            returnKeyType={needsPassword ? 'next' : 'go'}
            editable={!busy}
            placeholder={user.username}
            accessibilityLabel={t('uname.label')}
            maxLength={USERNAME_MAX}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            autoComplete="off"
          />
          <View style={[readingRow(), styles.hint]} aria-live="polite">
            {hint.tone === 'ok' && <Icon name="check" size={15} color={colors.accent} />}
            <AppText style={[styles.text, { color: TONES[hint.tone] }]}>{hint.text}</AppText>
          </View>
          {needsPassword && (
            <>
              {label('lock', t('account.currentPassword'))}
              <PasswordField
                ref={passwordField}
                value={password}
                onChangeText={(text) => {
                  setPassword(text)
                  setError(null)
                }}
                onSubmitEditing={submit}
                returnKeyType="go"
                editable={!busy}
                placeholder="••••••••"
                accessibilityLabel={t('account.currentPassword')}
              />
            </>
          )}
          {/* The name was changed when only the answer was lost. */}
          <ErrorLine text={isSame ? null : error} />
        </View>
      </Card>
      <FormButtons
        label={t('uname.save')}
        busy={busy}
        disabled={!canSubmit}
        onSend={submit}
        onCancel={leave}
      />
    </>
  )
}

const styles = StyleSheet.create({
  form: { gap: 8 },
  hint: { alignItems: 'center', gap: 6, minHeight: 22 },
  text: { ...textStyles.note, flexShrink: 1, color: colors.textMuted },
})
