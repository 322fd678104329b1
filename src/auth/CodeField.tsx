import type { Ref } from 'react'
import { TextInput } from 'react-native'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { AuthField, AuthLabel } from './AuthField'
import { codeStyle } from './authStyles'

interface CodeFieldProps {
  value: string
  /** Gets what was typed or pasted as it is. */
  onChange: (text: string) => void
  busy: boolean
  inputRef?: Ref<TextInput>
  focused: boolean
  onFocus: () => void
  onBlur: () => void
  first?: boolean
  label?: string
  /** Whether the code comes by text message, where the system can find it. */
  sms?: boolean
}

export function CodeField(props: CodeFieldProps) {
  const { value, onChange, busy, inputRef, focused, onFocus, onBlur, first, sms = true } = props
  return (
    <>
      <AuthLabel first={first} icon={<Icon name="key" size={15} color={colors.textSecondary} />}>
        {props.label ?? t('auth.codeLabel')}
      </AuthLabel>
      <AuthField
        focused={focused}
        caret={value.length}
        icon={<Icon name="key" size={18} color={colors.textMuted} />}
      >
        <TextInput
          ref={inputRef}
          autoFocus
          value={value}
          onChangeText={onChange}
          onFocus={onFocus}
          onBlur={onBlur}
          blurOnSubmit={softKeyboard.isUsed()}
          editable={!busy}
          keyboardType="number-pad"
          autoComplete={sms ? 'one-time-code' : 'off'}
          textContentType={sms ? 'oneTimeCode' : 'none'}
          placeholder="••••••"
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('auth.codeLength')}
          style={codeStyle()}
        />
      </AuthField>
    </>
  )
}
