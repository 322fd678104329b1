import type { Ref } from 'react'
import { TextInput, type TextInputProps } from 'react-native'
import { t } from '@/i18n/text'
import { colors } from '@/ui/theme'
import { EMAIL_MAX } from './emailRules'

export const EXAMPLE_EMAIL = 'me@example.com'

/** Takes the address that an answer goes to. */
export function EmailInput(props: TextInputProps & { ref?: Ref<TextInput> }) {
  return (
    <TextInput
      maxLength={EMAIL_MAX}
      keyboardType="email-address"
      autoComplete="email"
      textContentType="emailAddress"
      autoCapitalize="none"
      autoCorrect={false}
      // A refused address is corrected at once; browsers know no `submitBehavior`.
      blurOnSubmit={false}
      placeholder={EXAMPLE_EMAIL}
      placeholderTextColor={colors.textMuted}
      accessibilityLabel={t('auth.abroadEmail')}
      {...props}
    />
  )
}
