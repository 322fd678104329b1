import { useRef, useState } from 'react'
import type { TextInput } from 'react-native'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { type FlowKit, useFlowBusy } from '@/auth/flow/flowKit'
import { IdentifierInput } from '@/auth/IdentifierInput'
import { PasswordInput } from '@/auth/PasswordInput'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import type { PasswordEntry } from './signInFlow'

interface PasswordDoorProps {
  kit: FlowKit
  entry: PasswordEntry
  /** A phone's password manager fills both fields at once, before either is drawn. */
  onEntry: (typed: Partial<PasswordEntry>) => void
  error: string | null
  onError: (error: string | null) => void
  onForgot: () => void
  onCode: () => void
  /** Left out where no codes can be texted. */
  onPhone?: () => void
}

/** Signs in with a username or number and its password. */
export function PasswordDoor(props: PasswordDoorProps) {
  const { kit, entry, onEntry, error, onError, onForgot, onCode, onPhone } = props
  const { busy, run } = useFlowBusy(kit)
  const passwordInput = useRef<TextInput>(null)
  // A keyboard that comes up by itself would hide half the screen.
  const [firstFocus] = useState(
    () => !softKeyboard.isUsed() && (entry.identifier ? 'password' : 'identifier'),
  )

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

  return (
    <>
      <AuthRow first label={t('auth.identifier')} icon="user" value={entry.identifier}>
        {(input) => (
          <IdentifierInput
            {...input}
            autoFocus={firstFocus === 'identifier'}
            editable={!busy}
            onChangeText={(identifier) => onEntry({ identifier })}
            returnKeyType="next"
            onSubmitEditing={() => passwordInput.current?.focus()}
          />
        )}
      </AuthRow>
      <AuthRow label={t('login.password')} icon="lock" value={entry.password}>
        {(input) => (
          <PasswordInput
            {...input}
            ref={passwordInput}
            autoFocus={firstFocus === 'password'}
            editable={!busy}
            onChangeText={(password) => onEntry({ password })}
            placeholder="••••••••"
            returnKeyType="go"
            onSubmitEditing={submit}
          />
        )}
      </AuthRow>
      <AuthError text={error} />
      <AuthButton label={t('login.submit')} busy={busy} onPress={submit} />
      <AuthLink label={t('auth.forgotPassword')} disabled={busy} onPress={onForgot} />
      <AuthLink label={t('auth.loginWithCode')} disabled={busy} onPress={onCode} />
      {onPhone && <AuthLink label={t('auth.withPhone')} disabled={busy} onPress={onPhone} />}
    </>
  )
}
