import type { Ref } from 'react'
import type { TextSelection } from '@/chat/emoji/emojiTextRules'

export interface ComposerFieldHandle {
  focus: () => void
  blur: () => void
  isFocused: () => boolean
  /** Puts the caret there. */
  moveTo: (cursor: number) => void
}

export interface ComposerFieldProps {
  ref: Ref<ComposerFieldHandle>
  text: string
  placeholder: string
  fontSize: number
  /** `selection` only where the system tells it along with the text. */
  onWrite: (text: string, selection?: TextSelection) => void
  onSelect: (selection: TextSelection) => void
  onFocus: () => void
  onBlur: () => void
  /** A key of a computer's keyboard without modifiers; true when it is used up. */
  onKey: (key: string) => boolean
}
