import { memo, type Ref, useCallback } from 'react'
import { useStore } from 'zustand'
import { useTypingGuardInput } from '@/calls/typingGuard'
import type { TextSelection } from '@/chat/emoji/emojiTextRules'
import { usePrefs } from '@/core/prefs'
import type { ComposerDraft } from './composerDraft'
import { ComposerField } from './ComposerField'
import type { ComposerFieldHandle, ComposerFieldProps } from './composerFieldTypes'

const FONT_SIZE = 15

interface DraftFieldProps extends Pick<ComposerFieldProps, 'placeholder' | 'onKey'> {
  ref: Ref<ComposerFieldHandle>
  draft: ComposerDraft
  /** Takes no letters for now. */
  frozen: boolean
  onFocusChange: (focused: boolean) => void
}

/** All that a letter typed at the end of a message draws again. */
export const DraftField = memo(function DraftField({
  ref,
  draft,
  placeholder,
  frozen,
  onFocusChange,
  onKey,
}: DraftFieldProps) {
  const text = useStore(draft.store, (state) => state.text)
  const scale = usePrefs((prefs) => prefs.chatScale)
  const guard = useTypingGuardInput()

  const write = useCallback(
    (written: string, selection?: TextSelection) => {
      if (frozen) return
      draft.write(written, selection ?? draft.store.getState().selection)
      guard.keystroke()
    },
    [draft, guard, frozen],
  )
  const focus = () => {
    guard.focus()
    onFocusChange(true)
  }
  const blur = () => {
    guard.blur()
    onFocusChange(false)
  }
  return (
    <ComposerField
      ref={ref}
      text={text}
      placeholder={placeholder}
      fontSize={Math.round(FONT_SIZE * scale) / 100}
      onWrite={write}
      onSelect={draft.select}
      onFocus={focus}
      onBlur={blur}
      onKey={onKey}
    />
  )
})
