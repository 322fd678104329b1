import type { Ref } from 'react'
import { StyleSheet, TextInput, type TextInputProps } from 'react-native'
import { type Direction, dirStyle } from '@/i18n/direction'
import { growingField } from '@/platform/keyboard/growingField'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { colors, textStyles } from '@/ui/theme'

interface FormInputProps extends TextInputProps {
  direction: Direction
  ref?: Ref<TextInput>
}

/** A plain field in the cards of settings. */
export function FormInput({ direction, style, multiline, ...input }: FormInputProps) {
  return (
    <TextInput
      blurOnSubmit={!multiline && softKeyboard.isUsed()}
      {...input}
      multiline={multiline}
      placeholderTextColor={colors.textMuted}
      style={[styles.input, multiline && [styles.tall, growingField], dirStyle(direction), style]}
    />
  )
}

const styles = StyleSheet.create({
  input: {
    ...textStyles.field,
    minHeight: 46,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 12,
    backgroundColor: colors.bgPrimary,
    color: colors.textPrimary,
  },
  tall: { minHeight: 92, lineHeight: 23, textAlignVertical: 'top' },
})
