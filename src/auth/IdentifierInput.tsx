import { TextInput, type TextInputProps } from 'react-native'
import { t } from '@/i18n/text'

/** Takes a username or a number that an account has. */
export function IdentifierInput(props: TextInputProps) {
  return (
    <TextInput
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      autoComplete="username"
      textContentType="username"
      // A refused name is corrected at once; browsers know no `submitBehavior`.
      blurOnSubmit={false}
      placeholder={t('auth.identifierPh')}
      {...props}
    />
  )
}
