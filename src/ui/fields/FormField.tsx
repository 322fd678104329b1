import { createContext, use } from 'react'
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native'
import { detectDirection, dirStyle, fieldDir } from '@/i18n/direction'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { colors, fonts, textStyles } from '@/ui/theme'

/** What the keyboard's own key does in the last field; nothing while the form is not complete. */
export const FormSubmit = createContext<(() => void) | undefined>(undefined)

interface FormFieldProps extends TextInputProps {
  label?: string
  /** The last thing to fill in, on one line: Enter sends the form. */
  submits?: boolean
}

export function FormField({ label, submits = false, style, ...input }: FormFieldProps) {
  const submit = use(FormSubmit)
  const direction = dirStyle(fieldDir(input.value, detectDirection(input.placeholder)))
  return (
    <View>
      {label ? <Text style={[styles.label, dirStyle(detectDirection(label))]}>{label}</Text> : null}
      <TextInput
        placeholderTextColor={colors.textMuted}
        accessibilityLabel={label}
        // Enter ends the writing only where it is the keyboard's own key.
        blurOnSubmit={!input.multiline && softKeyboard.isUsed()}
        // A refused form is typed in again; browsers know no `submitBehavior`.
        {...(submits && { returnKeyType: 'done', blurOnSubmit: false, onSubmitEditing: submit })}
        {...input}
        style={[styles.input, direction, input.multiline && styles.multiline, style]}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  label: { ...textStyles.hint, fontFamily: fonts.medium, marginBottom: 6, color: colors.textSecondary },
  input: {
    ...textStyles.field,
    height: 44,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
  },
  multiline: { height: 72, paddingVertical: 10, textAlignVertical: 'top' },
})
