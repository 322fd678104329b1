import { type Ref, useContext, useEffect, useState } from 'react'
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native'
import { AuthFieldContext } from '@/auth/mascot/mascotController'
import { dirStyle } from '@/i18n/direction'
import { useLang } from '@/i18n/language'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { authStyles } from './authStyles'

const EYE_PULL = 12

export const eyeLabel = (shown: boolean): string => t(shown ? 'auth.hidePassword' : 'auth.showPassword')

interface PasswordInputProps extends TextInputProps {
  /** "field" fills an `AuthField`; "box" is a plain row for boxes of other screens. */
  variant?: 'field' | 'box'
  /** Left out, the input keeps its own. */
  visible?: boolean
  onVisibleChange?: (visible: boolean) => void
  /** Whether there is an eye to press. */
  toggle?: boolean
  containerStyle?: StyleProp<ViewStyle>
  iconSize?: number
  ref?: Ref<TextInput>
}

/** Hides what is typed until the eye is pressed, and tells the cat which of both it is. */
export function PasswordInput({
  variant = 'field',
  visible,
  onVisibleChange,
  toggle = true,
  style,
  containerStyle,
  iconSize = 18,
  autoComplete = 'current-password',
  textContentType = autoComplete === 'new-password' ? 'newPassword' : 'password',
  ...input
}: PasswordInputProps) {
  const [ownVisible, setOwnVisible] = useState(false)
  const shown = visible ?? ownVisible
  const field = useContext(AuthFieldContext)
  const eyeLeft = useLang() === 'fa'
  const inField = variant === 'field'

  useEffect(() => {
    field?.controller.setSecret(field.id, shown ? 'shown' : 'hidden')
  }, [field, shown])
  useEffect(() => () => field?.controller.setSecret(field.id, null), [field])

  const press = () => {
    if (visible === undefined) setOwnVisible(!shown)
    onVisibleChange?.(!shown)
  }

  return (
    <View style={[styles.row, eyeLeft && styles.reversed, inField && styles.inField, containerStyle]}>
      <TextInput
        placeholderTextColor={colors.textMuted}
        // Typed on real keys, a refused password can be corrected at once.
        blurOnSubmit={softKeyboard.isUsed()}
        {...input}
        secureTextEntry={!shown}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        autoComplete={autoComplete}
        textContentType={textContentType}
        style={[authStyles.input, styles.input, dirStyle('ltr'), !inField && !toggle && styles.alone, style]}
      />
      {toggle && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={eyeLabel(shown)}
          hitSlop={4}
          onPress={press}
          style={({ pressed }) => [
            styles.eye,
            inField && (eyeLeft ? styles.pullLeft : styles.pullRight),
            pressed && styles.eyePressed,
          ]}
        >
          {({ pressed }) => (
            <Icon
              name={shown ? 'eye-off' : 'eye'}
              size={iconSize}
              color={pressed ? colors.textPrimary : colors.textMuted}
            />
          )}
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  reversed: { flexDirection: 'row-reverse' },
  inField: { flex: 1, minWidth: 0, height: '100%' },
  eye: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  eyePressed: { backgroundColor: colors.bgHover },
  pullLeft: { marginLeft: -EYE_PULL },
  pullRight: { marginRight: -EYE_PULL },
  input: { alignSelf: 'stretch' },
  alone: { paddingLeft: 12 },
})
