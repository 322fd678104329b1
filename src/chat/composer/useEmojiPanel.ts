import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { panelHeight } from '@/chat/emoji/emojiPanelRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { useLatest } from '@/ui/useLatest'
import type { ComposerFieldHandle } from './composerFieldTypes'

/** A keyboard that has not come by then does not come. */
const KEYBOARD_WAIT_MS = 700
/** A keyboard that is being put away may tell once more that it is there. */
const LATE_NEWS_MS = 800

let lastKeyboardHeight = 0
softKeyboard.listen((height) => {
  if (height > 0) lastKeyboardHeight = height
})

export interface PanelState {
  open: boolean
  height: number
  /** It replaces an open keyboard, so it does not slide in. */
  overKeyboard: boolean
}

interface EmojiPanelControl extends PanelState {
  show: () => void
  close: () => void
  /** Back to the keyboard. */
  toKeyboard: () => void
}

/** The emoji panel and the keyboard take turns in the same place. */
export function useEmojiPanel(field: RefObject<ComposerFieldHandle | null>): EmojiPanelControl {
  const [panel, setPanel] = useState<PanelState>({ open: false, height: 0, overKeyboard: false })
  const wait = useRef<ReturnType<typeof setTimeout>>(undefined)
  const openedOverKeyboardAt = useRef(-Infinity)

  const close = useCallback(() => {
    clearTimeout(wait.current)
    setPanel((old) => (old.open ? { ...old, open: false } : old))
  }, [])

  const show = useCallback(() => {
    clearTimeout(wait.current)
    const overKeyboard = softKeyboard.isShown()
    openedOverKeyboardAt.current = overKeyboard ? monotonicNow() : -Infinity
    setPanel({ open: true, height: panelHeight(lastKeyboardHeight), overKeyboard })
    if (overKeyboard) softKeyboard.hideKeepingFocus()
  }, [])

  const toKeyboard = useCallback(() => {
    clearTimeout(wait.current)
    openedOverKeyboardAt.current = -Infinity
    // A field that kept the focus raises the keyboard only when it is focused again.
    if (softKeyboard.isUsed() && field.current?.isFocused()) field.current.blur()
    field.current?.focus()
    if (!softKeyboard.isUsed()) close()
    else wait.current = setTimeout(() => !softKeyboard.isShown() && close(), KEYBOARD_WAIT_MS)
  }, [field, close])

  const follow = useLatest((height: number) => {
    if (height === 0) openedOverKeyboardAt.current = -Infinity
    else if (monotonicNow() - openedOverKeyboardAt.current >= LATE_NEWS_MS) close()
  })
  useEffect(() => softKeyboard.listen(follow), [follow])
  useEffect(() => () => clearTimeout(wait.current), [])

  return useMemo(() => ({ ...panel, show, close, toKeyboard }), [panel, show, close, toKeyboard])
}
