import { type RefObject, useEffect, useLayoutEffect, useState } from 'react'
import { useLatest } from '@/ui/useLatest'
import { type ComposerDraft, createDraft } from './composerDraft'
import type { ComposerFieldHandle } from './composerFieldTypes'
import type { ComposerProps } from './composerTypes'

type DraftProps = Pick<ComposerProps, 'replyTo' | 'editing' | 'onTyping' | 'textHook'>

/** The field first has to take the text; whoever types on meanwhile keeps their caret. */
export function moveCaretSoon(
  draft: ComposerDraft,
  field: RefObject<ComposerFieldHandle | null>,
  cursor: number,
): void {
  const { text } = draft.store.getState()
  requestAnimationFrame(() => {
    if (draft.store.getState().text === text) field.current?.moveTo(cursor)
  })
}

/** The composer's text in step with what is answered and edited, and with whoever follows it. */
export function useComposerDraft(
  { replyTo, editing, onTyping, textHook }: DraftProps,
  field: RefObject<ComposerFieldHandle | null>,
): ComposerDraft {
  const onText = useLatest((text: string) => textHook?.onText(text))
  const tellTyping = useLatest(onTyping)
  const [draft] = useState(() => createDraft({ onText, onTyping: tellTyping }))

  const replyId = replyTo?.id
  useEffect(() => {
    if (replyId !== undefined) field.current?.focus()
  }, [replyId, field])

  // A message that only changes while it is edited must not take what was typed.
  const editId = editing?.id
  const editedText = useLatest(() => editing?.content ?? '')
  useLayoutEffect(() => {
    if (editId === undefined) {
      draft.endEdit()
      return
    }
    draft.edit(editedText())
    field.current?.focus()
  }, [editId, editedText, draft, field])

  const setText = useLatest((text: string) => {
    draft.replace(text)
    field.current?.focus()
    moveCaretSoon(draft, field, text.length)
  })
  useEffect(() => {
    if (!textHook) return
    textHook.bind(setText)
    return () => textHook.bind(null)
  }, [textHook, setText])

  return draft
}
