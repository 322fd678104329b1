import { useRef } from 'react'
import { StyleSheet, TextInput, View } from 'react-native'
import { AuthError } from '@/auth/AuthError'
import { AuthRow } from '@/auth/AuthRow'
import { PasswordInput } from '@/auth/PasswordInput'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { colors } from '@/ui/theme'

interface RemovalFormProps {
  /** To be typed again; null where the password is enough. */
  username: string | null
  typedName: string
  onName: (name: string) => void
  password: string
  onPassword: (password: string) => void
  busy: boolean
  error: string | null
  onSubmit: () => void
}

/** Makes sure that it is the owner, and that it is meant. */
export function RemovalForm(props: RemovalFormProps) {
  const { username, typedName, onName, password, onPassword, busy, error, onSubmit } = props
  const passwordInput = useRef<TextInput>(null)
  return (
    <View style={styles.card}>
      {username !== null && (
        <AuthRow
          first
          label={t('removal.typeUsername', { name: isolate(`@${username}`) })}
          icon="at"
          value={typedName}
        >
          {(input) => (
            <TextInput
              {...input}
              editable={!busy}
              onChangeText={onName}
              autoCapitalize="none"
              autoCorrect={false}
              spellCheck={false}
              autoComplete="off"
              returnKeyType="next"
              blurOnSubmit={false}
              onSubmitEditing={() => passwordInput.current?.focus()}
              placeholder={username}
            />
          )}
        </AuthRow>
      )}
      <AuthRow first={username === null} label={t('account.currentPassword')} icon="lock" value={password}>
        {(input) => (
          <PasswordInput
            {...input}
            ref={passwordInput}
            editable={!busy}
            onChangeText={onPassword}
            placeholder="••••••••"
            returnKeyType="go"
            onSubmitEditing={onSubmit}
          />
        )}
      </AuthRow>
      <AuthError text={error} />
    </View>
  )
}

const styles = StyleSheet.create({
  card: { padding: 16, borderRadius: 16, backgroundColor: colors.bgTertiary },
})
