import { useRef, useState } from 'react'
import { TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { AuthError } from '@/auth/AuthError'
import { AuthField, AuthLabel } from '@/auth/AuthField'
import { authStyles } from '@/auth/authStyles'
import { PasswordInput } from '@/auth/PasswordInput'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/softKeyboard'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { type FlowKit, useFlowBusy } from './flowKit'

export interface PasswordEntry {
  identifier: string
  password: string
}

interface PasswordDoorProps {
  kit: FlowKit
  entry: PasswordEntry
  onEntry: (entry: PasswordEntry) => void
  error: string | null
  onError: (error: string | null) => void
  /** Each way is offered when it is given. */
  onForgot?: () => void
  onCode?: () => void
  onPhone?: () => void
}

/** Signs in with a username or number and its password. */
export function PasswordDoor(props: PasswordDoorProps) {
  const { kit, entry, onEntry, error, onError, onForgot, onCode, onPhone } = props
  const { busy, run } = useFlowBusy(kit)
  const [focused, setFocused] = useState<keyof PasswordEntry | null>(null)
  const passwordInput = useRef<TextInput>(null)
  // A keyboard that comes up by itself would hide half the screen.
  const [firstFocus] = useState(
    () => !softKeyboard.isUsed() && (entry.identifier ? 'password' : 'identifier'),
  )

  const inputOf = (name: keyof PasswordEntry) => ({
    value: entry[name],
    autoFocus: firstFocus === name,
    editable: !busy,
    onChangeText(text: string) {
      onError(null)
      onEntry({ ...entry, [name]: text })
    },
    onFocus: () => setFocused(name),
    onBlur: () => setFocused((now) => (now === name ? null : now)),
  })

  const submit = () =>
    run(async () => {
      const { identifier, password } = entry
      if (!identifier.trim() || !password) {
        onError(t('login.required'))
        return
      }
      onError(null)
      try {
        await useChat.getState().login(identifier, password)
      } catch (failure) {
        if (kit.mounted() && !kit.takeGate(failure, { password })) onError(kit.errorText(failure))
      }
    })

  const ways = [
    { label: t('auth.forgotPassword'), open: onForgot },
    { label: t('auth.loginWithCode'), open: onCode },
    { label: t('auth.withPhone'), open: onPhone },
  ]

  return (
    <>
      <AuthLabel first icon={<Icon name="user" size={15} color={colors.textSecondary} />}>
        {t('auth.identifier')}
      </AuthLabel>
      <AuthField
        focused={focused === 'identifier'}
        caret={entry.identifier.length}
        icon={<Icon name="user" size={18} color={colors.textMuted} />}
      >
        <TextInput
          {...inputOf('identifier')}
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          autoComplete="username"
          textContentType="username"
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => passwordInput.current?.focus()}
          placeholder={t('auth.identifierPh')}
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('auth.identifier')}
          style={[authStyles.input, dirStyle('ltr')]}
        />
      </AuthField>
      <AuthLabel icon={<Icon name="lock" size={15} color={colors.textSecondary} />}>
        {t('login.password')}
      </AuthLabel>
      <AuthField
        focused={focused === 'password'}
        caret={entry.password.length}
        icon={<Icon name="lock" size={18} color={colors.textMuted} />}
      >
        <PasswordInput
          {...inputOf('password')}
          ref={passwordInput}
          placeholder="••••••••"
          returnKeyType="go"
          onSubmitEditing={submit}
          accessibilityLabel={t('login.password')}
        />
      </AuthField>
      <AuthError text={error} />
      <AuthButton label={t('login.submit')} busy={busy} onPress={submit} />
      {ways.map(({ label, open }) =>
        open ? <AuthLink key={label} label={label} disabled={busy} onPress={open} /> : null,
      )}
    </>
  )
}
