import { useRef, useState } from 'react'
import type { TextInput } from 'react-native'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { cleanCode } from './cleanCode'

const CODE_LENGTH = 6

/**
 * The six digits of a one-time code. `send` gets them as soon as the sixth is there, `onType` hears of every
 * change, and `field` goes to the `CodeField`.
 */
export function useCodeEntry(send: (code: string) => void, onType?: () => void) {
  const [code, setCode] = useState('')
  const [focused, setFocused] = useState(false)
  const inputRef = useRef<TextInput>(null)

  function onChange(text: string): void {
    const typed = cleanCode(text)
    onType?.()
    setCode(typed)
    if (typed.length < CODE_LENGTH || code.length === CODE_LENGTH) return
    softKeyboard.hide()
    send(typed)
  }

  return {
    code,
    isWhole: code.length === CODE_LENGTH,
    clear: () => setCode(''),
    /** Once a code was refused. */
    askAgain() {
      setCode('')
      // The field takes the focus only once it can be written in again.
      setTimeout(() => inputRef.current?.focus())
    },
    field: {
      value: code,
      onChange,
      inputRef,
      focused,
      onFocus: () => setFocused(true),
      onBlur: () => setFocused(false),
    },
  }
}
