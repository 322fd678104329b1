import { useImperativeHandle, useRef } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import { runStyle } from '@/chat/texts/textRun'
import { accentA, colors, fonts } from '@/ui/theme'
import { FIELD, fieldRun, fieldText } from './composerFieldRules'
import type { ComposerFieldProps } from './composerFieldTypes'

/** Grows with its text up to a height, then scrolls. Each line runs the way of its own first letter. */
export function ComposerField({
  ref,
  text,
  placeholder,
  fontSize,
  onWrite,
  onSelect,
  onFocus,
  onBlur,
}: ComposerFieldProps) {
  const input = useRef<TextInput>(null)
  useImperativeHandle(
    ref,
    () => ({
      focus: () => input.current?.focus(),
      blur: () => input.current?.blur(),
      isFocused: () => input.current?.isFocused() ?? false,
      moveTo: (cursor) => input.current?.setSelection(cursor, cursor),
    }),
    [],
  )
  return (
    <TextInput
      ref={input}
      multiline
      value={text}
      onChangeText={(written) => onWrite(written)}
      onSelectionChange={({ nativeEvent }) => onSelect(nativeEvent.selection)}
      onFocus={onFocus}
      onBlur={onBlur}
      placeholder={placeholder}
      placeholderTextColor={colors.textMuted}
      cursorColor={colors.accent}
      selectionColor={accentA(0.35)}
      textAlignVertical="center"
      style={[styles.input, fieldText(fontSize), runStyle(fieldRun(text, placeholder))]}
    />
  )
}

const styles = StyleSheet.create({
  input: {
    flex: 1,
    maxHeight: FIELD.maxHeight,
    paddingVertical: FIELD.space,
    paddingHorizontal: FIELD.side,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
  },
})
