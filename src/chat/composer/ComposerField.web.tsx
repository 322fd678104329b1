import { type KeyboardEvent, useImperativeHandle, useRef } from 'react'
import { StyleSheet } from 'react-native'
import { unstable_createElement as createElement } from 'react-native-web'
import { runStyle } from '@/chat/texts/textRun'
import { useStrayLetters } from '@/platform/keyboard/strayLetters.web'
import { LightText, LightView } from '@/platform/views/lightViews'
import { colors, fonts } from '@/ui/theme'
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
  onKey,
}: ComposerFieldProps) {
  const area = useRef<HTMLTextAreaElement>(null)
  useStrayLetters(area)
  useImperativeHandle(
    ref,
    () => ({
      focus: () => area.current?.focus({ preventScroll: true }),
      blur: () => area.current?.blur(),
      isFocused: () => area.current !== null && document.activeElement === area.current,
      moveTo(cursor) {
        const element = area.current
        if (!element) return
        element.setSelectionRange(cursor, cursor)
        if (cursor === element.value.length) element.scrollTop = element.scrollHeight
      },
    }),
    [],
  )

  const keyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, ctrlKey, altKey, metaKey, nativeEvent } = event
    // While a letter is being composed the keys belong to that.
    if (shiftKey || ctrlKey || altKey || metaKey || nativeEvent.isComposing) return
    if (onKey(key)) event.preventDefault()
  }
  const size = fieldText(fontSize)
  return (
    <LightView style={styles.frame}>
      {/* Gives the frame its height: measuring the field would lay the page out twice for every letter. */}
      <LightText aria-hidden style={[styles.text, styles.measure, size]}>
        {`${text}\u200b`}
      </LightText>
      {createElement('textarea', {
        ref: area,
        value: text,
        placeholder,
        rows: 1,
        enterKeyHint: 'enter',
        onChange: () => area.current && onWrite(area.current.value, selectionOf(area.current)),
        onSelect: () => area.current && onSelect(selectionOf(area.current)),
        onFocus,
        onBlur,
        onKeyDown: keyDown,
        style: [styles.text, styles.area, size, runStyle(fieldRun(text, placeholder))],
      })}
    </LightView>
  )
}

const selectionOf = ({ selectionStart, selectionEnd }: HTMLTextAreaElement) => ({
  start: selectionStart,
  end: selectionEnd,
})

const styles = StyleSheet.create({
  frame: { flex: 1, maxHeight: FIELD.maxHeight, overflow: 'hidden' },
  text: {
    paddingVertical: FIELD.space,
    paddingHorizontal: FIELD.side,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
  },
  measure: { display: 'block', visibility: 'hidden' } as object,
  area: {
    ...StyleSheet.absoluteFill,
    width: '100%',
    height: '100%',
    margin: 0,
    borderWidth: 0,
    outlineStyle: 'none',
    resize: 'none',
    boxSizing: 'border-box',
    backgroundColor: 'transparent',
    overflowWrap: 'break-word',
    placeholderTextColor: colors.textMuted,
    caretColor: colors.accent,
    scrollbarWidth: 'none',
  } as object,
})
