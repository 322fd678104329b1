import { createContext, type ReactNode, use, useEffect } from 'react'
import { ActivityIndicator, StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated'
import { detectDirection, dirStyle, fieldDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { swapIn } from '@/ui/chatAnim'
import { haptic } from '@/ui/haptics'
import { easing } from '@/ui/motion'
import { Moving } from '@/ui/Moving'
import { PressScale } from '@/ui/PressScale'
import { colors, fonts, washes } from '@/ui/theme'
import { DialogFrame } from './DialogFrame'
import { dialogStyles } from './dialogStyles'

export interface FormDialogProps {
  visible: boolean
  title: string
  /** The fields. */
  children: ReactNode
  error?: string | null
  submitLabel: string
  submitting?: boolean
  /** Whether the fields are complete enough. */
  canSubmit?: boolean
  onSubmit: () => void
  onClose: () => void
}

/** What the keyboard's own key does in the last field; nothing while the form is not complete. */
const Submit = createContext<(() => void) | undefined>(undefined)

/** A small form over the screen. Its owner holds the fields, the error and the request. */
export function FormDialog(props: FormDialogProps) {
  const { visible, title, children, error, submitLabel, onSubmit, onClose } = props
  const { submitting = false, canSubmit = true } = props
  const blocked = submitting || !canSubmit
  return (
    <DialogFrame
      visible={visible}
      onRequestClose={onClose}
      onBackdropPress={submitting ? undefined : onClose}
      keyboardAvoiding
      padding={20}
    >
      <View style={dialogStyles.card}>
        <Text accessibilityRole="header" style={[dialogStyles.title, dirStyle(detectDirection(title))]}>
          {title}
        </Text>
        <Submit value={blocked ? undefined : onSubmit}>
          <View style={styles.fields}>{children}</View>
        </Submit>
        {error ? <FormError text={error} /> : null}
        <View style={dialogStyles.buttons}>
          <PressScale
            accessibilityRole="button"
            disabled={submitting}
            pressedOpacity={0.8}
            onPress={onClose}
            style={dialogStyles.button}
          >
            <Text numberOfLines={1} style={dialogStyles.buttonText}>
              {t('common.cancel')}
            </Text>
          </PressScale>
          <PressScale
            accessibilityRole="button"
            accessibilityLabel={submitLabel}
            aria-busy={submitting}
            disabled={blocked}
            onPress={onSubmit}
            style={[dialogStyles.button, dialogStyles.accent, blocked && styles.blocked]}
          >
            {submitting ? (
              <ActivityIndicator color={colors.bgPrimary} />
            ) : (
              <Text numberOfLines={1} style={[dialogStyles.buttonText, dialogStyles.onAccent]}>
                {submitLabel}
              </Text>
            )}
          </PressScale>
        </View>
      </View>
    </DialogFrame>
  )
}

/** Buzzes and shakes when it appears and whenever it says something else. */
function FormError({ text }: { text: string }) {
  const x = useSharedValue(0)
  useEffect(() => {
    const step = (to: number, duration: number) => withTiming(to, { duration, easing: easing.standard })
    haptic('error')
    x.set(withSequence(step(-6, 50), step(6, 60), step(-3, 60), step(0, 70)))
  }, [text, x])
  const shake = useAnimatedStyle(() => ({ transform: [{ translateX: x.get() }] }))

  return (
    <Moving entering={swapIn} accessibilityRole="alert">
      <Animated.View style={[styles.error, shake]}>
        <Text style={[styles.errorText, dirStyle(detectDirection(text))]}>{text}</Text>
      </Animated.View>
    </Moving>
  )
}

export interface FormFieldProps extends TextInputProps {
  label?: string
  /** The last thing to fill in, on one line: Enter sends the form. */
  submits?: boolean
}

export function FormField({ label, submits = false, style, ...input }: FormFieldProps) {
  const submit = use(Submit)
  const direction = dirStyle(fieldDir(input.value, detectDirection(input.placeholder)))
  return (
    <View>
      {label ? <Text style={[styles.label, dirStyle(detectDirection(label))]}>{label}</Text> : null}
      <TextInput
        placeholderTextColor={colors.textMuted}
        accessibilityLabel={label}
        {...(submits && { returnKeyType: 'done', submitBehavior: 'submit', onSubmitEditing: submit })}
        {...input}
        style={[styles.input, direction, input.multiline && styles.multiline, style]}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  fields: { gap: 12, marginTop: 16 },
  blocked: { opacity: 0.5 },
  error: {
    marginTop: 12,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: washes.errorBox,
  },
  errorText: { color: colors.danger, fontFamily: fonts.medium, fontSize: 12, lineHeight: 20 },
  label: { marginBottom: 6, color: colors.textSecondary, fontFamily: fonts.medium, fontSize: 12 },
  input: {
    height: 44,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
    fontSize: 15,
  },
  multiline: { height: 72, paddingVertical: 10, textAlignVertical: 'top' },
})
